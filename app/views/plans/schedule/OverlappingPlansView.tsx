/*
 * Shows a side panel in which the rider resolves overlaps between plans, by moving start dates or
 * deleting plans. The view model holds the plans, their pending dates and the loading state; the
 * components are MobX observers and render again when something they read from it changes. New
 * dates stay pending until the footer button sends them all together, whereas a deletion is
 * carried out as soon as it is confirmed. The caller learns the outcome through onSuccess or
 * onError, after which the panels close.
 */
import { UrlService } from '@app/api/UrlService';
import Button from '@app/components/buttons/Button';
import { DateField } from '@app/components/date-time/DateField';
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { useLeaveQuestion } from '@app/components/forms/useLeaveQuestion';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { FooterActivityButton } from '@app/components/side-panel/blocks/FooterActivityButton';
import { SidePanelFooter, SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelHeader } from '@app/components/side-panel/blocks/SidePanelHeader';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { CustomPlanPendingUpdateModel } from '@app/domain/plans/custom/OverlappingPlansViewModel';
import type { OverlappingPlansViewProps } from '@app/slots/plans';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';

/** Lists the member's plans, so that the rider can delete or move those that overlap. */
export const OverlappingPlansView = observer(function OverlappingPlansView(props: OverlappingPlansViewProps) {
  const { vm, title, message, onSuccess, onError } = props;
  const urls = useContainer(UrlService);
  const panels = useContainer(SidePanelService);
  const overlay = useOverlayContext();
  const closePanels = useClosePanels();
  // Plans whose dates differ but are not yet sent. While there are any, leaving asks first, and
  // more than one puts the footer button in the plural.
  const moved = vm.plansWithDatesThatHaveChanged;
  useLeaveQuestion(tStr('Training Plans'), moved.length > 0);

  // The common end of deleting and updating: the caller is told first, then the panels close. Call
  // it once per outcome.
  const finish = (report: () => void) => {
    report();
    closePanels();
  };
  // Deletion goes by plannedActivityGroupId, while the list uses customPlanId as its key, so the
  // two ids must not be swapped. The question closes whatever the result. A failure reports the
  // error and ends the panel. A success ends it only when no overlapping plans remain; with two
  // overlaps still open, the panel stays so that the rider can go on.
  const remove = async ({ plannedActivityGroupId }: CustomPlanPendingUpdateModel) => {
    const isDeleted = await vm.deletePlan(plannedActivityGroupId);
    overlay.close();
    if (!isDeleted) finish(onError);
    else if (vm.overlappingPlans.length === 0) finish(onSuccess);
  };
  // Nothing is deleted here: the plan is shown once more by name and dates, and only the
  // confirming button starts remove.
  const askToRemove = (plan: CustomPlanPendingUpdateModel) =>
    overlay.openConfirmation({
      title: tStr('Delete This Plan?'),
      text: tStr('Are you sure you want to delete this plan? This action cannot be undone.'),
      optionElement: <PlanName plan={plan} style={styles.asked} />,
      confirmText: tStr('Delete'),
      // The dialog does not wait for the deletion; remove closes it itself once the answer is
      // there.
      onConfirm: () => void remove(plan),
    });
  // Sends all pending dates in one go. The result only chooses which callback finish will call,
  // and the panel closes in both cases, so a failed update does not leave the form open for
  // another try.
  const update = async () => finish((await vm.batchUpdatePlans()) ? onSuccess : onError);

  return (
    <View style={styles.panel}>
      <SidePanelHeader />
      <ScrollView tabIndex={0}>
        <View style={styles.notice}>
          <Heading level="4" text={title} style={styles.centred} />
          <BodyText level="small" text={message} style={styles.centred} />
          <Button
            type="basic"
            size="small"
            icon="support"
            accessibilityRole="link"
            text={tStr('Help with Custom Plans')}
            onPress={() => openLink(urls.customPlansUrl())}
          />
        </View>
        <View style={styles.list}>
          <CapsLabel text={tStr('Training Plans')} color="grey9" />
          {vm.customPlansPendingUpdates.map((plan) => (
            <OverlappingPlanItem
              key={plan.customPlanId}
              plan={plan}
              overlap={vm.isOverlapping(plan)}
              isDisabled={vm.isLoading}
              deletePlan={() => askToRemove(plan)}
            />
          ))}
        </View>
      </ScrollView>
      <SidePanelFooter>
        <SidePanelFooterButton text={tStr('Not Now')} onPress={() => panels.leaveAll()} />
        <SidePanelFooterSpacer />
        <FooterActivityButton
          type="primary"
          text={moved.length > 1 ? 'Update Plans' : 'Update Plan'}
          isDisabled={vm.isBatchDisabled}
          isBusy={vm.isLoading}
          onPress={() => void update()}
        />
      </SidePanelFooter>
    </View>
  );
});

/**
 * Used both in the list and in the delete question; only the question passes a style, to centre
 * the text.
 */
interface PlanNameProps {
  readonly plan: CustomPlanPendingUpdateModel;
  readonly style?: ViewStyle;
}

const PlanName = observer(function PlanName({ plan, style }: PlanNameProps) {
  const { withLocale } = useDateFormatter();
  // The format ll is the short localized date of moment, in English like Jan 8, 2025. Start and
  // end are read inside this observer, so the span follows a newly chosen date without help from
  // the parent.
  const span = `${withLocale(plan.start, 'll')} - ${withLocale(plan.end, 'll')}`;
  return (
    <View style={style}>
      <BodyText weight="bold" color="grey15" text={plan.name} />
      <BodyText level="small" color="grey9" text={span} />
    </View>
  );
});

interface OverlappingPlanItemProps {
  readonly plan: CustomPlanPendingUpdateModel;
  /**
   * Worked out by the parent from the view model, because whether a plan overlaps depends on the
   * other plans too.
   */
  readonly overlap: boolean;
  /**
   * True while the view model is loading, which locks the date and the delete button of every row
   * together.
   */
  readonly isDisabled: boolean;
  readonly deletePlan: () => void;
}

/**
 * Only an overlapping plan offers a date field. Once the overlap is gone, the field and its error
 * give way to a short note, while the delete button stays. If the plan does not move as a whole,
 * its end date limits the choice, so the start cannot be put after the end. A plan that moves
 * whole has no such limit.
 */
const OverlappingPlanItem = observer(function OverlappingPlanItem(props: OverlappingPlanItemProps) {
  const { plan, overlap, isDisabled, deletePlan } = props;
  return (
    <View role="group" aria-label={plan.name} style={styles.item}>
      <PlanName plan={plan} />
      {overlap ? (
        <View>
          <DateField
            label={tStr('Start Date')}
            selectedDate={plan.start}
            maxDate={plan.movesWhole ? undefined : plan.end}
            disabled={isDisabled}
            onSelectedDateChange={(day) => plan.updateStart(day)}
          />
          {plan.error ? <FormErrorMessage text={plan.error} /> : null}
        </View>
      ) : (
        <BodyText level="small" color="green1" text={tStr('No overlap')} />
      )}
      <Button
        type="basic"
        size="small"
        icon="delete"
        text={tStr('Delete')}
        isDisabled={isDisabled}
        style={styles.remove}
        onPress={deletePlan}
      />
    </View>
  );
});

/**
 * Children of a column stretch to its width by default, so the delete button needs alignSelf to
 * stay as wide as its content. Its negative margin pulls it 12 into the 16 of padding, which
 * leaves 4 to the border.
 */
const styles = StyleSheet.create({
  panel: { flex: 1 },
  notice: { alignItems: 'center', gap: 12, padding: 24, backgroundColor: colors.grey2 },
  centred: { textAlign: 'center' },
  list: { gap: 12, padding: 24 },
  item: { gap: 12, padding: 16, paddingBottom: 8, borderWidth: 1, borderRadius: 2, borderColor: colors.grey5 },
  asked: { alignItems: 'center' },
  remove: { alignSelf: 'flex-start', marginLeft: -12 },
});
