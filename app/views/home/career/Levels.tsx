/*
 * Shows the level of each zone in a chart, and the last change of a pressed zone in a bottom
 * sheet. The levels come from useProgressionChartLevels, and each may carry a changeEvent. A press
 * finds that event by the zone's id and passes it to LevelChange, which turns it into old level,
 * new level, date and reason.
 */
import { BottomSheetHeader } from '@app/components/bottom-sheet/BottomSheetHeader';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { CyclingRungmarkChangeReasonSimplified as Reason, type ProgressionId } from '@app/core/enumerations';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import type { CyclingRungmarkSnapshot } from '@app/domain/levels/CyclingRungmarkService';
import { useWatchForRidegradesRoleSync } from '@app/widgets/levels/levelHooks';
import { ProgressionChart } from '@app/widgets/levels/ProgressionChart';
import { useProgressionChartLevels } from '@app/widgets/levels/useProgressionChartLevels';
import { formatRungmark, getProgressionColor, getProgressionNameFromId } from '@app/widgets/levels/zones';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { Section, Surface } from '../homeBlocks';

/** The member's level in each zone. A press on a zone opens its last change. */
export const Levels = observer(function Levels() {
  const { chartLevels, loading } = useProgressionChartLevels();
  // A running sync makes the chart look busy, but does not bring it up: without any level, and
  // with loading over, the text stands there instead.
  const { isSyncing } = useWatchForRidegradesRoleSync();
  const sheet = useContainer(BottomSheetService);
  // One zone with a change event is enough to show the chart.
  const hasLevels = chartLevels.some(({ changeEvent }) => changeEvent);
  const open = (zone: ProgressionId) => {
    // A zone without a change event has nothing to tell, so a press on it opens no sheet.
    const level = chartLevels.find(({ id }) => id === zone)?.changeEvent;
    if (level) sheet.open(LevelChange, { level }, { withOverlay: true });
  };
  return (
    <Section title={tStr('Rungmarks')}>
      <Surface style={hasLevels && styles.chart}>
        {hasLevels || loading ? (
          <ProgressionChart
            levels={chartLevels}
            isLoading={loading || isSyncing}
            expectedRows={PROGRESSION_ORDER.length}
            showInitial
            showDelta
            onZonePress={open}
          />
        ) : (
          <BodyText color="grey10" text={tStr('Your levels show here as soon as this device has synchronized.')} />
        )}
      </Surface>
    </Section>
  );
});

/**
 * Each entry is a function, so that its text is translated when the sheet is drawn. Plain strings
 * would keep the language in use when the module was loaded. The Record type makes the compiler
 * ask for a text for each new reason.
 */
const REASONS: Record<Reason, () => string> = {
  [Reason.Initial]: () => tStr('This is your starting level. Finish a harder workout in this zone to raise it.'),
  [Reason.WorkoutOutcome]: () => tStr('A workout that you rode changed this level.'),
  [Reason.FitnessAssessment]: () => tStr('This level was adjusted to the FTP from your test.'),
  [Reason.ManualFtpChange]: () => tStr('This level was adjusted to the FTP that you entered.'),
  [Reason.AdminOverride]: () => tStr('Velantor support set this level.'),
  [Reason.TimeDecay]: () => tStr('This level eased after some weeks without a productive workout in its zone.'),
  [Reason.FallbackLevelUpdate]: () => tStr('This level was calculated again from your training.'),
  [Reason.KestrelDetection]: () => tStr('This level was adjusted to the FTP from Kestrel Detection.'),
};

function LevelChange({ level }: { readonly level: CyclingRungmarkSnapshot }) {
  // The sheet may be open when the language changes, and must then draw its texts again.
  useSubscribeToLanguageChanges();
  const dates = useDateFormatter();
  // The type promises a text for each reason, yet the optional call below leaves the text out,
  // rather than throwing, if a stored reason has no entry.
  const { id: zone, previousLevel, rungmark, changed, reason } = level;
  const to = formatRungmark(rungmark);
  // Without a previous level both ends are the same, so no arrow is drawn. The test is for null
  // alone, so a previous level of 0 still counts as one.
  const from = previousLevel === null ? to : formatRungmark(previousLevel);
  // This compares the formatted texts, not the numbers. If two levels format alike, the sheet
  // shows one value instead of an arrow between equal ones. The phrase serves as the label of the
  // whole row, in place of two loose numbers and an icon.
  const spoken = from === to ? to : tStr({ id: 'From {from} to {to}', values: { from, to } });
  return (
    <View style={styles.surface}>
      <BottomSheetHeader title={getProgressionNameFromId(zone)} setAccessibilityFocusOnMount />
      <View style={styles.sheet}>
        <View role="img" aria-label={spoken} style={styles.change}>
          {from !== to && (
            <>
              <Heading level="2" role="none" color="grey9" text={from} />
              <Icon name="arrow-tail-right" size={20} color="grey9" />
            </>
          )}
          <Heading level="2" role="none" text={to} style={{ color: getProgressionColor(zone) }} />
        </View>
        {changed && <BodyText level="small" color="grey9" text={dates.withLocaleAndTz(changed, 'll')} />}
        <BodyText text={REASONS[reason]?.()} style={styles.reason} />
      </View>
    </View>
  );
}

/**
 * The chart's paddings replace the 16 of Surface at the top and bottom only; the sides keep it.
 */
const styles = StyleSheet.create({
  chart: { paddingTop: 6, paddingBottom: 12 },
  surface: { backgroundColor: colors.grey3 },
  sheet: { alignItems: 'center', gap: 4, padding: 24, paddingTop: 16 },
  change: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  reason: { marginTop: 8, textAlign: 'center' },
});
