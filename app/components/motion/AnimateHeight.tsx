import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { easeOut, transition, useHasArrived } from './transitions';

export interface AnimateHeightProps {
  readonly height: number | string;
  readonly duration?: number;
  readonly delay?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

/** Grows from nothing to `height`, and from there to every other that it is given. */
export function AnimateHeight({ height, duration = 300, delay = 0, style, children }: AnimateHeightProps) {
  const hasArrived = useHasArrived(true);
  const growth = transition('height', duration, easeOut, delay);
  return <View style={[style, growth, { height: (hasArrived ? height : 0) as number }]}>{children}</View>;
}
