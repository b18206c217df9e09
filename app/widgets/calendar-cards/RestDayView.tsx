/*
 * Fills the side panel of a rest day with advice, a link to more reading and, for a planned rest
 * day, a footer to delete it. The advice is the text for a red day, taken from the same function
 * as the day colours' own sheet. Deleting goes through a confirmation, which the footer's hook
 * prepares for the given activity.
 */
import { UrlService } from '@app/api/UrlService';
import Button from '@app/components/buttons/Button';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelFooter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterIconButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { openLink } from '@platform/links/openLink';
import { StyleSheet } from 'react-native';
import { dayColorAdvice } from '../day-colors/DaylampBottomSheet';
import { useOpenDeleteConfirmation } from '../scheduling/useOpenDeleteConfirmation';

/** The side panel of a rest day. */
export function RestDayView({ plannedActivity }: { readonly plannedActivity?: PlannedActivity }) {
  useSubscribeToLanguageChanges();
  const urls = useContainer(UrlService);
  // Stays undefined without a planned activity, since there would be nothing to delete. The const
  // assertion keeps 'custom' as a literal type.
  const footer =
    plannedActivity && ({ type: 'custom', Component: <DeleteFooter restDay={plannedActivity} /> } as const);
  return (
    <BasicSidePanel title={tStr('Rest Day')} footer={footer} scroll>
      <BodyText text={dayColorAdvice(DayColor.Red)} style={styles.advice} />
      <Button text={tStr('Learn More')} icon="web-link" iconSide="right" onPress={() => openLink(urls.daylampUrl())} />
    </BasicSidePanel>
  );
}

/**
 * A component of its own because its hook needs an activity. Hooks may not be called under a
 * condition, but a component may be left out, so the hook runs only where an activity exists.
 */
function DeleteFooter({ restDay }: { readonly restDay: PlannedActivity }) {
  useSubscribeToLanguageChanges();
  const askToDelete = useOpenDeleteConfirmation(restDay);
  return (
    <SidePanelFooter>
      <SidePanelFooterIconButton icon="delete" accessibilityLabel={tStr('Delete')} onPress={askToDelete} />
    </SidePanelFooter>
  );
}

const styles = StyleSheet.create({ advice: { marginBottom: 20 } });
