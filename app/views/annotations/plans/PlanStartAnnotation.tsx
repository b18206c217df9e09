/*
 * Shows a catalogue plan from the calendar in a side panel, with editing and deletion. The props
 * hold either an annotation or a plan block, and both are first brought to one shape. The calendar
 * group then links the panel to the scheduled plan, which supplies the real end date, and to the
 * edit form and the deletion. Plans with a planId get the full details view, others the plain
 * annotation content.
 */
import { useClick } from '@app/components/analytics/useClick';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { PlanDetailsView } from '@app/slots/plans';
import { ANNOTATION_FORM_KEY, type PlanStartAnnotationProps } from '@app/slots/scheduling';
import { ANNOTATION_DATE_FORMAT, AnnotationDisplayContent } from '../AnnotationDisplayContent';
import { EditDeleteFooter } from '../EditDeleteFooter';
import { EDIT_PLAN_KEY, EditPlan } from './EditPlan';
import { usePlanDeletion } from './usePlanDeletion';

function planOf(props: PlanStartAnnotationProps) {
  if ('annotation' in props) return props.annotation;
  const block = props.adHocPlanBlockData;
  // A block has a single date, so it serves as both start and end. A missing description becomes
  // null, the value that stands for no text.
  return { ...block, endDate: block.date, text: block.description ?? null };
}

/** The panel of a catalogue plan that is on the calendar. */
export function PlanStartAnnotation(props: PlanStartAnnotationProps) {
  const panels = useContainer(SidePanelService);
  const plans = useContainer(CustomPlansService);
  const click = useClick();
  const { withLocale } = useDateFormatter();
  const plan = planOf(props);
  const { plannedActivityGroupId, planId } = plan;
  // The annotation covers the plan's first day only.
  const scheduled = plans.getCurrent().find((each) => each.plannedActivityGroupId === plannedActivityGroupId);

  const askToDelete = usePlanDeletion({
    plannedActivityGroupId,
    // Both kinds of caller hear of the deletion through onDeleted. Only an annotation can also be
    // handed to onUpdateSuccess, so that call is left out for a block.
    onDeleted: () => {
      props.onDeleted?.();
      if ('annotation' in props) props.onUpdateSuccess?.(props.annotation);
    },
  });
  const edit = click('edit', () => {
    // Without a group id there is no plan to fetch, so the press opens nothing.
    if (plannedActivityGroupId) panels.openSlideOut(EditPlan, { plannedActivityGroupId }, EDIT_PLAN_KEY);
  });

  // Decides both the width of the panel and its content, so the two always change together.
  const hasDetails = planId !== null;
  // The end comes from the scheduled plan if it is found. An annotation on 2 March whose plan runs
  // to 24 May shows 2 March to 24 May, but if the plan is not among the current ones, the range
  // falls back to the annotation's own end.
  const timeRange = {
    startDate: withLocale(plan.date, ANNOTATION_DATE_FORMAT),
    endDate: withLocale(scheduled?.end ?? plan.endDate, ANNOTATION_DATE_FORMAT),
  };
  const footer = <EditDeleteFooter onEdit={edit} onDelete={askToDelete} />;
  return (
    <BasicSidePanel
      scroll
      fullSize={hasDetails}
      title={tStr('Training Plan')}
      sidePanelKey={ANNOTATION_FORM_KEY}
      footer={{ type: 'custom', Component: footer }}
    >
      {hasDetails ? (
        <PlanDetailsView planId={planId} timeRange={timeRange} />
      ) : (
        <AnnotationDisplayContent annotation={plan} />
      )}
    </BasicSidePanel>
  );
}
