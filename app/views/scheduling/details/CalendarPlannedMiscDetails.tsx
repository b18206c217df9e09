/*
 * Shows a planned activity without a workout in a side panel, with a footer to edit or delete it.
 * The activity from the props only seeds the local state. After that, the completion switch in the
 * body and the editor for ordinary activities hand back a replacement through onUpdate, and the
 * title, icon, header and footer follow it. Events take another path: saving one closes all
 * panels, so no replacement comes back here.
 */
import { Analytics } from '@app/components/analytics/Analytics';
import { useFirstPress } from '@app/components/buttons/useFirstPress';
import type { GlyphName } from '@app/components/icons/unicodes';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import {
  SidePanelFooter,
  SidePanelFooterGap,
  SidePanelFooterSpacer,
} from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterIconButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType, RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import {
  type CalendarPlannedMiscDetailsProps,
  EditSingleOrSubEvent,
  EVENT_FORM_KEY,
  MISC_ACTIVITY_FORM_KEY,
} from '@app/slots/scheduling';
import { useOpenDeleteConfirmation } from '@app/widgets/scheduling/useOpenDeleteConfirmation';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { EditMiscActivity } from '../activity/miscActivityPanels';
import { PlannedMiscDetailsContainer } from './PlannedMiscDetailsContainer';

/**
 * Types that are missing here get the 'bicycle' icon in the title.
 */
const ICONS: Partial<Record<ActivityType, GlyphName>> = {
  [ActivityType.Running]: 'run',
  [ActivityType.Swimming]: 'swim',
  [ActivityType.Other]: 'bar-graph',
};

/** The side panel of a planned run, swim, event or other activity without a workout. */
export const CalendarPlannedMiscDetails = observer(function CalendarPlannedMiscDetails(
  props: CalendarPlannedMiscDetailsProps,
) {
  const panels = useContainer(SidePanelService);
  const analytics = useContainer(Analytics);
  // An occurrence that is edited or marked as done is replaced by another activity.
  const [plannedActivity, onUpdate] = useState(props.plannedActivity);
  // This takes the state and not the prop, so after a change the confirmation is about the
  // replacement, not the activity the panel was opened with.
  const askToDelete = useOpenDeleteConfirmation(plannedActivity);
  // The priority alone decides this, not the type: a run with a priority keeps the 'run' icon but
  // gets the red header line and the event editor.
  const isEvent = plannedActivity.racePriority !== RacePriority.None;

  const edit = useFirstPress(() => {
    void analytics.logClickEvent('edit');
    if (isEvent) {
      // The event editor is given no onUpdate. This panel would go on showing the old activity, so
      // it is closed together with the editor.
      panels.openSlideOut(EditSingleOrSubEvent, { plannedActivity, onSave: () => panels.closeAll() }, EVENT_FORM_KEY);
    } else panels.openSlideOut(EditMiscActivity, { plannedActivity, onUpdate }, MISC_ACTIVITY_FORM_KEY);
  });
  const footer = (
    <SidePanelFooter>
      <SidePanelFooterIconButton icon="edit" accessibilityLabel={tStr('Edit')} onPress={edit} />
      <SidePanelFooterGap />
      <SidePanelFooterIconButton icon="delete" accessibilityLabel={tStr('Delete')} onPress={askToDelete} />
      <SidePanelFooterSpacer />
    </SidePanelFooter>
  );
  return (
    <BasicSidePanel
      scroll
      title={plannedActivity.isSkipped ? tStr('Skipped') : tStr('Planned')}
      titleIcon={ICONS[plannedActivity.type] ?? 'bicycle'}
      headerStyle={isEvent && styles.event}
      footer={{ type: 'custom', Component: footer }}
    >
      <PlannedMiscDetailsContainer plannedActivity={plannedActivity} onUpdate={onUpdate} />
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({
  event: { borderBottomWidth: 2, borderBottomColor: colors.red },
});
