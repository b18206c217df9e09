/*
 * Turns three quick presses into one call of onTriplePress, by keeping the times of recent presses
 * in a ref, which causes no render.
 */
import { isIOS } from '@platform/device/startFlags';
import { type ReactNode, useRef } from 'react';
import { Pressable } from 'react-native';

/** Milliseconds from the first press to the third. */
const QUICK = 400;

export interface TriplePressableProps {
  readonly label: string;
  readonly onTriplePress: () => void;
  readonly children: ReactNode;
}

export function TriplePressable({ label, onTriplePress, children }: TriplePressableProps) {
  const presses = useRef<number[]>([]);
  const onPress = () => {
    const now = performance.now();
    // Presses at 0, 150 and 390 count as three; at 0, 250 and 450 the first has expired.
    presses.current = [...presses.current, now].filter((time) => now - time <= QUICK);
    if (presses.current.length < 3) return;
    presses.current = [];
    onTriplePress();
  };
  return (
    <Pressable role={isIOS ? 'button' : 'link'} aria-label={label} onPress={onPress}>
      {children}
    </Pressable>
  );
}
