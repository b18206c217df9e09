/*
 * Draws a calendar card for one FTP value, with a line for where it came from and a badge for the
 * change in percent. The parent hands in finished values, and a press anywhere on the card opens
 * the FTP history link built by UrlService. A separate function turns a threshold source into a
 * short translated text of the kind the card takes as its source line. The two meet in the empty
 * string: the function returns it for sources without a label, and the card then leaves the line
 * out.
 */
import { UrlService } from '@app/api/UrlService';
import { Card } from '@app/components/feedback/Card';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { CARD_PADDING } from '@app/components/theme/layoutConstants';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { FitnessThresholdSource } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { openLink } from '@platform/links/openLink';
import { StyleSheet, View } from 'react-native';
import { WorkoutCardMeta, WorkoutCardTitle } from '../workout-card/cardLayout';
import { FTP_UPDATE_HEIGHT, ITEM_SPACING } from './cardHeights';

export interface FtpUpdateCardProps {
  /**
   * Printed as it comes, without rounding, so the caller passes the number as it should be read.
   */
  readonly ftp: number;
  /** The member's first FTP has none. */
  readonly percentChange?: number;
  readonly source: string;
}

export function FtpUpdateCard({ ftp, percentChange, source }: FtpUpdateCardProps) {
  // The call gives back nothing that is used here. It ties the card to language changes, because
  // tStr formats the percentage during render.
  useSubscribeToLanguageChanges();
  const urls = useContainer(UrlService);
  // A missing change counts as 0 and so not as a rise. A change of 5 gets a plus sign and the
  // green badge. A change of -3 gets no sign from here and stays grey, and 0 also stays grey but
  // is still shown, since the badge is left out for undefined alone.
  const hasRisen = (percentChange ?? 0) > 0;
  return (
    <Card onPress={() => openLink(urls.ftpHistory())} testID="ftpUpdateCard" style={styles.card}>
      <View style={styles.texts}>
        <View style={styles.line}>
          <WorkoutCardTitle text={`${ftp} FTP`} role="none" style={styles.ftp} />
          <Icon name="web-link" size={12} />
        </View>
        {source ? <WorkoutCardMeta text={source} /> : null}
      </View>
      {percentChange !== undefined && (
        <BodyText
          text={(hasRisen ? '+' : '') + tStr({ id: '{0,number}%', values: { 0: percentChange } })}
          level="small"
          weight="semibold"
          color="white"
          allowFontScaling={false}
          style={[styles.change, hasRisen && styles.risen]}
        />
      )}
    </Card>
  );
}

export function toCalendarLabel(source: FitnessThresholdSource): string {
  switch (source) {
    case FitnessThresholdSource.AcceptedRampTestResult:
      return tStr('Ramp Test');
    case FitnessThresholdSource.Accepted8MinTestResult:
      return tStr('8 Minute Test');
    case FitnessThresholdSource.Accepted20MinTestResult:
      return tStr('20 Minute Test');
    case FitnessThresholdSource.SpecialtyIncrease:
    case FitnessThresholdSource.FailedWorkoutDecrease:
      return tStr('FTP Adjustment');
    case FitnessThresholdSource.AcceptedAiDetection:
    case FitnessThresholdSource.AcceptedAutoAiDetection:
    case FitnessThresholdSource.AcceptedEarlyAiDetection:
      return tStr('Kestrel Detection');
    case FitnessThresholdSource.NotTracked:
    case FitnessThresholdSource.LegacyApi:
    case FitnessThresholdSource.ManualProfile:
    case FitnessThresholdSource.SystemOnboarding:
    case FitnessThresholdSource.ManualOnboarding:
    case FitnessThresholdSource.OnboardingFtpDetection:
    case FitnessThresholdSource.DevOpsMemberReset:
    // Values outside the named cases end here too, so the caller gets a string whatever arrives at
    // run time.
    default:
      return '';
  }
}

const styles = StyleSheet.create({
  card: {
    height: FTP_UPDATE_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    marginBottom: ITEM_SPACING,
    paddingHorizontal: CARD_PADDING,
  },
  texts: { flex: 1, rowGap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', columnGap: 8 },
  ftp: { flexGrow: 0, flexBasis: 'auto' },
  change: { paddingHorizontal: 8, borderRadius: 2, backgroundColor: colors.grey5, fontVariant: ['tabular-nums'] },
  risen: { backgroundColor: colors.green },
});
