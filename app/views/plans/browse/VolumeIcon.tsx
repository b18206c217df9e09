/*
 * Draws a plan's volume as three stacked bars that light up from the bottom, hidden from screen
 * readers.
 */
import { colors } from '@app/components/theme/colors';
import Svg, { Rect } from 'react-native-svg';

const SIDE = 12;
const BAR_HEIGHT = SIDE / 5.5;
/**
 * With bars about 2.18 high the step is about 4.91, so the third bar starts near 9.82 and ends
 * exactly at 12.
 */
const STEP = (SIDE - BAR_HEIGHT) / 2;

export interface VolumeIconProps {
  /** "Low" lights one bar, "High" three, and any other text two. */
  readonly volume: string;
  readonly size?: number;
}

export function VolumeIcon({ volume, size = SIDE }: VolumeIconProps) {
  const litFromTop = [volume === 'High', volume !== 'Low', true];
  return (
    <Svg aria-hidden viewBox={`0 0 ${SIDE} ${SIDE}`} width={size} height={size}>
      {litFromTop.map((isLit, row) => (
        <Rect key={row} y={row * STEP} width={SIDE} height={BAR_HEIGHT} fill={isLit ? colors.red2 : colors.grey6} />
      ))}
    </Svg>
  );
}
