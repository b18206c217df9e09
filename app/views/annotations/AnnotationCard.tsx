/*
 * Shows an annotation as a pressable strip and opens its details in the primary side panel. The
 * panel component is imported on demand, and the callbacks given to it let an update scroll the
 * surrounding view to the annotation's date and a deletion reach the card's owner.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { onDemand } from '@app/components/feedback/onDemand';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import type { Annotation } from '@app/domain/calendar/Annotation';
import type { AnnotationCardProps } from '@app/slots/scheduling';
import { observer } from 'mobx-react-lite';
import { AnnotationItem } from './AnnotationItem';

/**
 * Created once at module level, so the component keeps its identity between renders and all cards
 * share it.
 */
const AnnotationDisplay = onDemand(async () => (await import('./AnnotationDisplay')).AnnotationDisplay);

export const AnnotationCard = observer(function AnnotationCard(props: AnnotationCardProps) {
  const { annotation, scrollToDate, onAnnotationDeleted: onDeleted } = props;
  const panels = useContainer(SidePanelService);
  // Uses the date of the updated annotation, not of the one on the card, since the edit may have
  // moved it. The month counts from zero, so March 10, 2026 is passed as 2, 2026, 10.
  const onUpdateSuccess = ({ date }: Annotation) =>
    scrollToDate(date.month(), date.year(), date.date(), 'AnnotationUpdate');
  return (
    <TouchableOpacityScrollable
      role="button"
      testID="annotationCard"
      onPress={() => panels.openPrimary(AnnotationDisplay, { annotation, onUpdateSuccess, onDeleted })}
    >
      <AnnotationItem title={annotation.title} typeId={annotation.typeId} colorId={annotation.colorId} />
    </TouchableOpacityScrollable>
  );
});
