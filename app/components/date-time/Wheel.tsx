/*
 * Shows a column of options with the selected one in the middle row. The caller owns the index:
 * scrolling and arrow keys report a new one, which comes back as a prop. The column is scrolled
 * from here only on mounting and after a key press, so an index changed from outside does not move
 * it.
 */
import { clamp } from '@app/core/tools/numbers';
import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BodyText } from '../text/BodyText';

export const WHEEL_ROW_HEIGHT = 44;
/** The number of visible rows. The middle one is the selection. */
export const WHEEL_ROWS = 5;

export interface WheelProps {
  readonly label: string;
  /**
   * Each option is also its row's React key, so no two may be equal.
   */
  readonly options: readonly string[];
  readonly index: number;
  readonly onIndexChange: (index: number) => void;
}

/** A column that is turned with a finger, the mouse wheel or the arrow keys. */
export function Wheel({ label, options, index, onIndexChange }: WheelProps) {
  const scroller = useRef<ScrollView>(null);
  const turnTo = (next: number, animated: boolean) =>
    scroller.current?.scrollTo({ y: next * WHEEL_ROW_HEIGHT, animated });
  const showFirstChoice = useEffectEvent(() => turnTo(index, false));
  // Runs before the first paint, so that the column does not show its top row and then jump.
  useLayoutEffect(() => showFirstChoice(), []);

  const stop = (y: number) => {
    // Takes the nearest row: y = 100 gives 100 / 44 = 2.27, so row 2. The clamp keeps an
    // overscroll within the options.
    const next = clamp(Math.round(y / WHEEL_ROW_HEIGHT), 0, options.length - 1);
    if (next !== index) onIndexChange(next);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const next = index + (step ?? 0);
    // Beyond either end there is no option, and the key keeps its default action.
    if (!step || !options[next]) return;
    event.preventDefault();
    onIndexChange(next);
    // Not animated, because positions on the way would still round to the old row, and `stop`
    // would report that one again.
    turnTo(next, false);
  };
  return (
    <View
      role="spinbutton"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={options.length - 1}
      aria-valuenow={index}
      aria-valuetext={options[index]}
      tabIndex={0}
      onKeyDown={onKeyDown}
      style={styles.wheel}
    >
      <ScrollView
        ref={scroller}
        tabIndex={-1}
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => stop(nativeEvent.contentOffset.y)}
        style={styles.snapping}
        contentContainerStyle={styles.rows}
      >
        {options.map((option, position) => (
          <View key={option} aria-hidden style={styles.row}>
            <BodyText
              level="large"
              allowFontScaling={false}
              color={position === index ? 'white' : 'grey8'}
              text={option}
            />
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * The padding of 88 at both ends lets the first and last rows reach the middle, and puts row n
 * there at offset n * 44.
 */
const styles = StyleSheet.create({
  wheel: { width: 72, height: WHEEL_ROWS * WHEEL_ROW_HEIGHT, outlineOffset: -2 },
  snapping: { scrollSnapType: 'y mandatory' },
  rows: { paddingVertical: ((WHEEL_ROWS - 1) / 2) * WHEEL_ROW_HEIGHT },
  row: { height: WHEEL_ROW_HEIGHT, alignItems: 'center', justifyContent: 'center', scrollSnapAlign: 'center' },
});
