/*
 * Draws the bottom bar of an activity's side panel, with buttons to edit, delete and analyze. Edit
 * opens EditActivityForm as a slide-out. Delete first asks in a confirmation overlay, and only its
 * confirm handler calls the service. The outcome appears in the calendar's banner, which does not
 * depend on the panel that a deletion closes.
 */
import { useClick } from '@app/components/analytics/useClick';
import { BannerService } from '@app/components/banners/BannerService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import {
  SidePanelFooter,
  SidePanelFooterGap,
  SidePanelFooterSpacer,
} from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterIconButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { ActivityDetailsService } from '@app/domain/rides/ActivityDetailsService';
import { longActivityAdjective, shortActivityNoun } from '@app/widgets/scheduling/activityNouns';
import { observer } from 'mobx-react-lite';
import { AnalyzeButton } from '../footerButtons';
import { EDIT_ACTIVITY_KEY, EditActivityForm, type EditActivityFormProps } from './edit/EditActivityForm';

export interface ActivityDetailsFooterProps extends EditActivityFormProps {
  /** As the header shows it. */
  readonly name: string;
  /**
   * Disables the analyze button only; editing and deleting stay possible while the recording is
   * still loading.
   */
  readonly busy: boolean;
}

export const ActivityDetailsFooter = observer(function ActivityDetailsFooter(props: ActivityDetailsFooterProps) {
  const { activity, hasPowerData, name, busy } = props;
  // Read during the render, so that the banner text after a deletion needs nothing more from the
  // deleted entity.
  const { id, type } = activity;
  const click = useClick();
  const overlay = useOverlayContext();
  const panels = useContainer(SidePanelService);
  const details = useContainer(ActivityDetailsService);
  const banner = useContainer(BannerService).calendar;
  const closePanels = useClosePanels();

  const edit = () => panels.openSlideOut(EditActivityForm, { activity, hasPowerData }, EDIT_ACTIVITY_KEY);
  const deleteActivity = async () => {
    const isDeleted = await details.deleteActivity(id);
    // The confirmation closes whatever the result was. After a failure the side panel stays open,
    // so the member still sees the activity and can try again; only a success goes on to
    // closePanels.
    overlay.close();
    if (!isDeleted) return banner.show(tStr('An error occurred while deleting an activity from your calendar'), true);
    closePanels();
    const text = tStr({
      id: '{0} Activity Deleted from Calendar',
      values: { 0: longActivityAdjective(type) },
    });
    banner.show(text, false, 'completedActivityDeletedBanner');
  };
  const showDeleteConfirmation = () =>
    overlay.openConfirmation({
      title: tStr({ id: 'Delete this {0}?', values: { 0: shortActivityNoun(type, 'cap-first') } }),
      text: tStr({
        id: 'Are you sure you want to permanently delete the {0} "{1}"? This action cannot be undone.',
        values: { 0: shortActivityNoun(type), 1: name },
      }),
      confirmText: tStr('Delete'),
      // The overlay gets no promise to wait for, since deleteActivity closes it itself once the
      // service has answered.
      onConfirm: () => void deleteActivity(),
    });

  return (
    <SidePanelFooter>
      <SidePanelFooterIconButton icon="edit" accessibilityLabel={tStr('Edit Activity')} onPress={click('edit', edit)} />
      <SidePanelFooterGap />
      <SidePanelFooterIconButton
        icon="delete"
        accessibilityLabel={tStr('Delete Activity')}
        onPress={click('delete', showDeleteConfirmation)}
      />
      <SidePanelFooterSpacer />
      <AnalyzeButton id={id} isDisabled={busy} />
    </SidePanelFooter>
  );
});
