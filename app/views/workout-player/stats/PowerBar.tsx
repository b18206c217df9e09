import { transition } from '@app/components/motion/transitions';
import { colors, keepsColors } from '@app/components/theme/colors';
import { clamp } from '@app/core/tools/numbers';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { Place } from './panelLayouts';
import { PowerBarViewModel } from './PowerBarViewModel';

/** In percent of the scale, on which the FTP is at 20 %. With a target, the bar shows this much around the target. */
const SPAN_AROUND_TARGET = 20;
/** Without a target, the bar runs from 0 to twice the FTP, like the charts. */
const SPAN_WITHOUT_TARGET = 40;

interface PowerBarProps {
  readonly ride: WorkoutPlayerController;
  readonly place: Place;
}

/** A rider who holds the target fills the bar up to the mark, in green. The dot is the interval's average. */
export const PowerBar = observer(function PowerBar({ ride, place: { left, top, width, height } }: PowerBarProps) {
  const bar = new PowerBarViewModel(ride);
  const { smoothedPowerPercent: power, targetPowerPercent: target, color } = bar;
  const xOf = (percent: number) =>
    width * clamp(target ? 0.5 + (percent - target) / SPAN_AROUND_TARGET : percent / SPAN_WITHOUT_TARGET, 0, 1);
  const thickness = 2 * Math.round(0.3 * height);
  const dotSide = thickness - 4;
  const backgroundColor = target && color ? `rgb(${color.R}, ${color.G}, ${color.B})` : colors.blue;
  const dotX = clamp(xOf(bar.averageIntervalPowerPercent) - dotSide / 2, 2, width - dotSide - 2);
  return (
    <View aria-hidden style={[styles.frame, { left, top, width, height }]}>
      <View style={[styles.track, { height: thickness }]}>
        <View
          style={[styles.fill, { backgroundColor, transform: [{ translateX: (power ? xOf(power) : 0) - width }] }]}
        />
        {bar.showDot && power !== null && (
          <View style={[styles.dot, { width: dotSide, height: dotSide, transform: [{ translateX: dotX }] }]} />
        )}
      </View>
      {Boolean(target) && <View style={styles.mark} />}
    </View>
  );
});

const glide = transition('transform', 400, 'ease-out');

const styles = StyleSheet.create({
  frame: { ...keepsColors, position: 'absolute', justifyContent: 'center' },
  track: { justifyContent: 'center', borderRadius: 99, overflow: 'hidden', backgroundColor: colors.grey4 },
  // The plain red of a missed target would be hard to see on the dark track.
  fill: { ...StyleSheet.absoluteFill, ...glide, filter: 'brightness(1.3)' },
  dot: { ...glide, borderRadius: 99, backgroundColor: colors.grey15 },
  mark: {
    position: 'absolute',
    alignSelf: 'center',
    width: 3,
    height: '100%',
    borderRadius: 2,
    backgroundColor: colors.white,
  },
});
