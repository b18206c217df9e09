import { integerText, or } from '../server/input';
import { capitaliseKeys } from '../server/keyCase';
import { type Answer, found, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import { massUpdatesFor } from './MassUpdate';
import { type Row, type Rows, toStubs } from './rows';

const BATCH_SIZE = 100;
/** A device asks its first question before it knows the size of a batch. */
const FIRST_BATCHES = 4;

interface Options<Stored> {
  /** The row as devices get it, where that differs from the stored one. */
  readonly toModel?: (row: Stored, request: ServiceRequest) => object;
  /** The whole answer, where it isn't a list of such models in the asked case. */
  readonly toBody?: (rows: readonly Stored[], request: ServiceRequest) => unknown;
  /** How many rows a device should ask for at once, where they are large. */
  readonly batchSize?: number;
}

/**
 * A table that devices hold too. It answers a list of ids and stamps, rows by `ids`, and the changes of a mass update
 * by `mu`. A resource that also takes rows adds its own handlers to what this gives.
 */
export function synchronised<Stored extends Row>(
  path: string,
  rowsFor: (request: ServiceRequest) => Rows<Stored>,
  {
    toModel = (row) => row,
    toBody = (rows, request) => rows.map((row) => inAskedCase(request, toModel(row, request))),
    batchSize,
  }: Options<Stored> = {},
): Resource & Required<Pick<Resource, 'get'>> {
  const readRows = (request: ServiceRequest): unknown => {
    const rows = rowsFor(request);
    const ids = request.query.get('ids');
    if (ids === null) return toStubs(rows.all()).map((stub) => inAskedCase(request, stub));
    const wanted = new Set(ids.split(','));
    // A device that asks for too much at once goes on in halves.
    if (batchSize && wanted.size > FIRST_BATCHES * batchSize)
      throw new Refusal(413, `There are at most ${FIRST_BATCHES * batchSize} rows in an answer`);
    return toBody(
      [...wanted].flatMap((id) => rows.get(id) ?? []),
      request,
    );
  };
  return {
    path,
    get: (request) =>
      massUpdatePage(request) ?? {
        body: readRows(request),
        headers: { 'Velantor-BatchSize': String(batchSize ?? BATCH_SIZE) },
      },
  };
}

/** What lies inside a field stays as it is: devices store such values, and expect them back unchanged. */
export function inAskedCase({ wantsCamelCase }: ServiceRequest, model: object): object {
  return wantsCamelCase ? model : capitaliseKeys(model);
}

/** Undefined unless the request names a mass update. The page's own keys are always in camel case. */
export function massUpdatePage(request: ServiceRequest): Answer | undefined {
  const id = request.query.get('mu');
  if (id === null) return undefined;
  const { items } = found(
    massUpdatesFor(request).find((update) => update.id === id),
    'update',
  );
  const start = or(integerText, 0)(request.query.get('c'), 'c');
  const end = start + BATCH_SIZE;
  return {
    body: {
      items: items.slice(start, end).map((item) => inAskedCase(request, item)),
      continuation: end < items.length ? String(end) : null,
    },
  };
}
