import { annotationTable, type DbAnnotation } from '@app/data/tables/calendarTables';
import type { ModelOf } from '@app/data/tables/models';
import { ifPresent, withoutAbsent } from '../entities/modelFields';
import { modelsOf } from '../entities/rowModels';

/** An annotation as the web service sends and takes it. */
export interface AnnotationModel extends Omit<ModelOf<DbAnnotation>, 'data'> {
  /** The web service sends the value itself, or its JSON text. */
  data: DbAnnotation['data'] | string;
}

const models = modelsOf(annotationTable);

export const toModel: (annotation: DbAnnotation) => AnnotationModel = models.toModel;

/** Fields that the model lacks stay absent. */
export function toPartialEntity({ data, ...model }: Partial<AnnotationModel>): Partial<DbAnnotation> {
  return withoutAbsent({ ...models.toPartialEntity(model), data: ifPresent(data, parseData) });
}

export function toFullEntity(model: AnnotationModel): DbAnnotation {
  return toPartialEntity(model) as DbAnnotation;
}

function parseData(data: AnnotationModel['data']): DbAnnotation['data'] {
  if (typeof data !== 'string') return data ?? null;
  return data ? JSON.parse(data) : null;
}
