/*
 * Shows the figures of an interval that the rider has completed, over the middle band of the
 * player. The summary object on the view model supplies the interval to display, and this panel is
 * there for as long as that is not null. A tap anywhere on it calls back to close the summary.
 */
import { CircleCheckmark } from '@app/components/feedback/CircleCheckmark';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, View } from 'react-native';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import { getIntegerStat, getIntervalDurationStat, getRatioStat } from '../stats/statTexts';
import { Overlay } from './Overlay';

export const CompletedIntervalOverlay = observer(function CompletedIntervalOverlay({ viewModel }: PlayerProps) {
  // The close function is taken off its object and used as a handler, so it has to be bound there.
  const { intervalSummaryToDisplay: summary, closeIntervalSummary } = viewModel.intervalSummary;
  if (!summary) return null;
  const { averagePower, averageTargetPower: target } = summary;
  // Time is the difference of two ticks, so an interval from 60 to 300 passes on 240. A target of
  // 0 allows no meaningful ratio, so the average power then stands alone. When the rider hides the
  // heart rate, null is passed on, just as for a missing value.
  const stats = [
    [tStr('Time'), getIntervalDurationStat(summary.endTick - summary.startTick)],
    [tStr('Power'), target === 0 ? getIntegerStat(averagePower) : getRatioStat(averagePower, target)],
    [tStr('HR'), getIntegerStat(viewModel.showHeartRate ? summary.averageHeartRate : null)],
    [tStr('Cadence'), getIntegerStat(summary.averageCadence)],
  ];
  return (
    <Overlay testID="completedInterval" style={[bandsOf(viewModel).middle, styles.layer]}>
      <Pressable onPress={closeIntervalSummary} style={styles.card}>
        <View style={styles.title}>
          <CircleCheckmark size={isTablet ? 32 : 20} />
          <Heading level={isTablet ? '1' : '3'} text={summary.name || tStr('Test')} numberOfLines={1} />
        </View>
        <View style={styles.stats}>
          {stats.map(([label, value]) => (
            <View key={label} style={styles.stat}>
              <BodyText text={value} weight="semibold" color="white" style={styles.value} />
              <CapsLabel text={label} color="grey9" style={isTablet && styles.largeLabel} />
            </View>
          ))}
        </View>
      </Pressable>
    </Overlay>
  );
});

/**
 * The card fills the layer, which makes the whole panel the target for a tap.
 */
const styles = StyleSheet.create({
  layer: { backgroundColor: colors.grey3 },
  card: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 16, paddingHorizontal: 16 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10, maxWidth: '100%' },
  stats: { flexDirection: 'row', justifyContent: 'space-around', width: '100%', maxWidth: 760 },
  stat: { alignItems: 'center', gap: 2 },
  value: { fontSize: isTablet ? 40 : 24, lineHeight: isTablet ? 48 : 32 },
  largeLabel: { fontSize: 16, lineHeight: 22 },
});
