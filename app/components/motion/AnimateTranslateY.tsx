import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { arrival, easeOut } from './transitions';

export interface AnimateTranslateYProps {
  /** How far below their place the children start. */
  readonly y?: number;
  readonly duration?: number;
  readonly delay?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

/** Moves its children up to their place, once, when first shown. */
export function AnimateTranslateY({ y = 100, duration = 300, delay = 0, style, children }: AnimateTranslateYProps) {
  const [rise] = useState(() => arrival({ transform: `translateY(${y}px)` }, duration, easeOut, delay));
  return <View style={[style, rise]}>{children}</View>;
}
