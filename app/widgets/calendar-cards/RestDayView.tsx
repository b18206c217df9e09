import { UrlService } from '@app/api/UrlService';
import { Analytics } from '@app/components/analytics/Analytics';
import Button from '@app/components/buttons/Button';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelFooter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterIconButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { openLink } from '@platform/links/openLink';
import { StyleSheet } from 'react-native';
import { dayColorAdvice } from '../day-colors/DaylampBottomSheet';

/** The side panel of a rest day. */
export function RestDayView({ plannedActivity }: { readonly plannedActivity?: PlannedActivity }) {
  useSubscribeToLanguageChanges();
  const urls = useContainer(UrlService);
  const footer =
    plannedActivity && ({ type: 'custom', Component: <DeleteFooter restDay={plannedActivity} /> } as const);
  return (
    <BasicSidePanel title={tStr('Rest Day')} footer={footer} scroll>
      <BodyText text={dayColorAdvice(DayColor.Red)} style={styles.advice} />
      <Button text={tStr('Learn More')} icon="web-link" iconSide="right" onPress={() => openLink(urls.daylampUrl())} />
    </BasicSidePanel>
  );
}

function DeleteFooter({ restDay }: { readonly restDay: PlannedActivity }) {
  useSubscribeToLanguageChanges();
  const analytics = useContainer(Analytics);
  const scheduling = useContainer(ActivitySchedulingService);
  const panels = useContainer(SidePanelService);
  const overlay = useOverlayContext();

  const remove = async () => {
    // The scheduling service tells the rider when it fails, and the panel stays for another try.
    const deleted = await scheduling.deletePlannedActivity(restDay).catch(() => null);
    overlay.close();
    if (deleted) panels.closeAll();
  };
  const ask = () => {
    void analytics.logClickEvent('delete');
    overlay.openConfirmation({
      title: tStr('Delete Activity?'),
      text: tStr('Are you sure you want to delete this activity? This action cannot be undone.'),
      confirmText: tStr('Delete'),
      onConfirm: () => void remove(),
    });
  };
  return (
    <SidePanelFooter>
      <SidePanelFooterIconButton icon="delete" accessibilityLabel={tStr('Delete')} onPress={ask} />
    </SidePanelFooter>
  );
}

const styles = StyleSheet.create({ advice: { marginBottom: 20 } });
