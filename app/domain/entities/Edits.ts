import type { DateTime } from '@app/core/dates/DateTime';
import { withWholeGroups } from '@app/core/tools/sameValues';
import { changedFields } from './changedFields';

interface Row {
  readonly id: string;
  readonly updated: DateTime;
}

/** With the names of the fields that the rider has changed. The web service keeps its own values of the others. */
export type Edited<Model> = Model & { readonly ChangedFields?: readonly string[] };

interface Edit<Entity extends Row, Model> {
  readonly row: Entity;
  /** The row as the rider found it. Without it, the whole row is meant. */
  readonly known?: Entity;
  readonly toModel: (row: Entity) => Model;
  /** Fields that mean nothing without each other. */
  readonly group?: readonly (keyof Model)[];
}

/** Sends rows so that what other devices have changed in them since stays. */
export class Edits {
  /** The fields that failed attempts have named. The web service may have stored them, and the rider may take them back. */
  private readonly unconfirmed = new Map<string, readonly string[]>();

  async send<Entity extends Row, Model extends object, Answer>(
    { row, known, toModel, group = [] }: Edit<Entity, Model>,
    send: (model: Edited<Model>) => Promise<Answer>,
  ): Promise<Answer> {
    const model = toModel(row);
    if (!known) return send(model);
    const changes = withWholeGroups(changedFields(model, toModel(known)), model, group);
    // A synchronisation that brings the row renews its stamp, and nothing is uncertain any more.
    const subject = `${known.id} ${known.updated.toISOString()}`;
    const ChangedFields = [...new Set([...(this.unconfirmed.get(subject) ?? []), ...Object.keys(changes)])];
    this.unconfirmed.set(subject, ChangedFields);
    const answer = await send({ ...model, ChangedFields });
    this.unconfirmed.delete(subject);
    return answer;
  }
}
