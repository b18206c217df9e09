import { Endpoint } from '@app/api/Endpoint';
import type { AxiosResponse } from 'axios';
import { AnnotationEndpoint, type CalendarChanges, type ChangeSet } from '../../calendar/calendarEndpoints';
import type { PlannedActivityModel } from '../../calendar/plannedActivityModel';

/** In the answer to a new plan, `Activities` is a plain list; in all others it is a change set. */
export interface ChangeAnswer {
  readonly Activities?: Partial<ChangeSet<PlannedActivityModel>> | PlannedActivityModel[] | null;
  readonly Annotations?: Partial<ChangeSet<{ readonly Id: string }>> | null;
}

/** A resource whose answers change the calendar. */
export abstract class PlanChangeEndpoint extends Endpoint {
  protected readonly annotations = new AnnotationEndpoint(this.client);

  /** Gives the answer with all four lists and with whole annotations. Rejects only when the request itself fails. */
  protected async completed<Rest extends object = object>(
    request: Promise<AxiosResponse<ChangeAnswer & Rest>>,
  ): Promise<CalendarChanges & Rest> {
    const { data } = await request;
    const Activities = toChangeSet(
      Array.isArray(data.Activities) ? { AddedOrModified: data.Activities } : data.Activities,
    );
    const named = toChangeSet(data.Annotations);
    const { AddedOrModified } = await this.annotations.replaceAnnotations(named);
    const isIncomplete = AddedOrModified.length < named.AddedOrModified.length;
    return { ...data, Activities, Annotations: { ...named, AddedOrModified }, isIncomplete };
  }

  /** The address of an operation of this resource. Query values that are undefined are left out. */
  protected url(operation: string, query: Record<string, string | undefined> = {}): string {
    const pairs = Object.entries(query).flatMap(([name, value]) =>
      value === undefined ? [] : [`${name}=${encodeURIComponent(value)}`],
    );
    return `${this.path}/${operation}${pairs.length > 0 ? `?${pairs.join('&')}` : ''}`;
  }

  /** Bypasses the answers that are shared for a second, because the rider may just have changed the calendar. */
  protected read<Body>(url: string): Promise<AxiosResponse<Body>> {
    return this.client.get<Body>(url, { forceUpdate: true });
  }
}

function toChangeSet<Row>(changes: Partial<ChangeSet<Row>> | null | undefined): ChangeSet<Row> {
  return { AddedOrModified: changes?.AddedOrModified ?? [], Deleted: changes?.Deleted ?? [] };
}
