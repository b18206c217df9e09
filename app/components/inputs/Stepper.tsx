import { tStr } from '@app/core/translation/tStr';
import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { TouchTarget } from '../buttons/TouchTarget';
import { Icon } from '../icons/Icon';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

export interface StepperProps {
  /** The size of the glyphs. The buttons are twice as large. */
  readonly buttonSize?: number;
  /** Names the setting to a screen reader. */
  readonly settingLabel?: string;
  readonly onValueChange?: (step: number) => void;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

const REPEAT_PERIOD = 200;
const SLOW_REPEATS = 4;
const FAST_STEP = 5;
/** React Native Web otherwise reports a press 50 ms late. */
const withoutDelay = { delayPressIn: 0 };

/** A minus and a plus button around its children. A held button repeats, and after a second it takes larger steps. */
export function Stepper({ buttonSize = 32, settingLabel = '', onValueChange, style, children }: StepperProps) {
  useSubscribeToLanguageChanges();
  const latest = useRef(onValueChange);
  latest.current = onValueChange;
  const repeat = useRef<ReturnType<typeof setInterval> | null>(null);
  const hasStepped = useRef(false);

  const stop = () => {
    clearInterval(repeat.current ?? undefined);
    repeat.current = null;
  };
  useEffect(() => stop, []);

  const start = (direction: number) => {
    hasStepped.current = true;
    if (repeat.current !== null) return;
    let repeats = 0;
    const step = () => latest.current?.(direction * (++repeats > SLOW_REPEATS ? FAST_STEP : 1));
    repeat.current = setInterval(step, REPEAT_PERIOD);
    latest.current?.(direction);
  };

  // A screen reader clicks without pressing first.
  const click = (direction: number) => {
    if (!hasStepped.current) latest.current?.(direction);
    hasStepped.current = false;
  };

  const side = 2 * buttonSize;
  const button = (icon: 'minus' | 'plus', direction: number, label: string) => (
    <Pressable
      {...withoutDelay}
      role="button"
      aria-label={label}
      testID={`${icon}Button`}
      onPressIn={() => start(direction)}
      onPressOut={stop}
      onPress={() => click(direction)}
      // A held finger would otherwise open the browser's menu.
      onLongPress={() => {}}
      style={({ pressed }) => [styles.button, { width: side, height: side }, pressed && styles.pressed]}
    >
      <TouchTarget />
      <Icon name={icon} size={buttonSize} color="white" allowFontScaling={false} selectable={false} />
    </Pressable>
  );
  return (
    <View style={[styles.row, style]}>
      {button('minus', -1, tStr({ id: 'decrement {0}', values: { 0: settingLabel } }))}
      {children}
      {button('plus', 1, tStr({ id: 'increment {0}', values: { 0: settingLabel } }))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 999,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.4)',
  },
  pressed: { backgroundColor: 'rgba(255, 255, 255, 0.15)' },
});
