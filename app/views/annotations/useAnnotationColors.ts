import { useContainer } from '@app/core/container/useContainer';
import { type AnnotationColor, IAnnotationColorServiceType } from '@app/domain/calendar/annotationCatalogues';
import { useEffect } from 'react';

/** All colours in the order of their ids, and none until they are read. Call it from an observer. */
export function useAnnotationColors(): readonly AnnotationColor[] {
  const catalogue = useContainer(IAnnotationColorServiceType);
  useEffect(() => void catalogue.load(), [catalogue]);
  return catalogue.entityList.toSorted((one, other) => one.id - other.id);
}

/** Call it from an observer. */
export function useAnnotationColor(colorId: number | undefined): string | undefined {
  return useAnnotationColors().find(({ id }) => id === colorId)?.darkHex;
}
