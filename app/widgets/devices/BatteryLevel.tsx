/*
 * Draws a battery whose filling shows the charge. Cap, outline and filling share one colour, and a
 * low charge overrides the fill that the caller asked for. The coordinates belong to a view box of
 * 20 by 40, so width and height only scale the drawing.
 */
import { type ColorName, colors } from '@app/components/theme/colors';
import { clamp } from '@app/core/tools/numbers';
import Svg, { Rect } from 'react-native-svg';

export interface BatteryLevelProps {
  /** From 0 to 1. */
  readonly batteryLevel: number;
  readonly fill?: ColorName;
  readonly width?: number;
  readonly height?: number;
}

/**
 * The limit itself does not count as low: 0.25 does, 0.26 does not.
 */
export const LOW_BATTERY_BELOW = 0.26;
const BODY = { top: 9, height: 26 };

export function BatteryLevel({ batteryLevel, fill = 'grey9', width = 20, height = 40 }: BatteryLevelProps) {
  const color = colors[batteryLevel < LOW_BATTERY_BELOW ? 'yellow2' : fill];
  // Clamped, so that a reading outside 0 to 1 cannot leave the body. The filling grows from the
  // bottom: at 0.5 it is 13 high and starts at 9 + 26 - 13 = 22, ending at 35.
  const charge = BODY.height * clamp(batteryLevel, 0, 1);
  return (
    <Svg aria-hidden width={width} height={height} viewBox="0 0 20 40">
      <Rect x={6} y={0} width={8} height={4} rx={1} fill={color} />
      <Rect x={1.25} y={5.25} width={17.5} height={33.5} rx={3} fill="none" stroke={color} strokeWidth={2.5} />
      <Rect x={5} y={BODY.top + BODY.height - charge} width={10} height={charge} fill={color} />
    </Svg>
  );
}
