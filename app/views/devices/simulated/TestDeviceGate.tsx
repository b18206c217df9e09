import { RequireRole } from '@app/components/accessibility/RequireRole';
import { TouchTarget } from '@app/components/buttons/TouchTarget';
import { SIMULATING_ROLES } from '@app/domain/member/Roles';
import { type ReactNode, useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

export interface DoublePressProps {
  readonly onDoublePress: () => void;
  readonly children: ReactNode;
}

const DOUBLE_PRESS_DELAY = 250;

/** Members who may use test devices open them by a double press on the children. For others it does nothing. */
export function TestDeviceGate(props: DoublePressProps) {
  return (
    <RequireRole roles={SIMULATING_ROLES} fallback={props.children}>
      <DoublePress {...props} />
    </RequireRole>
  );
}

/** Compares the time stamps of the presses, because a busy page may handle the second one late. */
function DoublePress({ onDoublePress, children }: DoublePressProps) {
  const unpaired = useRef<number | null>(null);
  const press = (time: number) => {
    const isSecond = unpaired.current !== null && time - unpaired.current < DOUBLE_PRESS_DELAY;
    unpaired.current = isSecond ? null : time;
    if (isSecond) onDoublePress();
  };
  return (
    <Pressable style={styles.area} onPress={({ timeStamp }) => press(timeStamp)}>
      <TouchTarget />
      <View>{children}</View>
    </Pressable>
  );
}

const styles = StyleSheet.create({ area: { cursor: 'auto' } });
