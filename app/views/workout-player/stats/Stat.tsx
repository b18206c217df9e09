import { CapsLabel } from '@app/components/text/CapsLabel';
import { type ColorName, colors, keepsColors } from '@app/components/theme/colors';
import { boldFace } from '@app/components/theme/fonts';
import { clamp } from '@app/core/tools/numbers';
import type { Size } from '@platform/device/dimensions';
import { memo, type ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

export interface StatContent {
  readonly label: string;
  readonly value: string;
  /** What a screen reader says in place of label and value. */
  readonly spoken: string;
  /** The colour of this reading's line in the charts. */
  readonly lineColor?: string;
  readonly color?: ColorName;
  readonly badge?: ReactNode;
  readonly onPress?: () => void;
  readonly testID?: string;
}

export interface StatBox extends Size {
  /** The figure is sized for this text, so that it keeps its size while its digits come and go. */
  readonly widest: string;
}

/** In ems of the bold face. */
const DIGIT_WIDTH = 0.63;
const SEPARATOR_WIDTH = 0.28;
const CAPITAL_WIDTH = 0.72;
const SWATCH_WIDTH = 1.2;
const SIDE_MARGIN = 0.08;
const SMALLEST_LABEL = 9;

function widthInEms(text: string): number {
  const digits = text.replaceAll(/[:.,\s]/g, '').length;
  return digits * DIGIT_WIDTH + (text.length - digits) * SEPARATOR_WIDTH;
}

/** A figure with its label, as large as its box allows. The box sets the size, so the device's text size does not. */
export function Stat(props: StatContent & StatBox) {
  const { width, height, label, value, spoken, widest, lineColor, badge, onPress, testID } = props;
  const color = colors[/\d/.test(value) ? (props.color ?? 'white') : 'grey6'];
  const labelSize = Math.round(clamp(Math.min(height / 5, width / 7), 11, 18));
  const fittingSize = Math.round(width / (label.length * CAPITAL_WIDTH + (lineColor ? SWATCH_WIDTH : 0)));
  const room = { width: width * (1 - 2 * SIDE_MARGIN), height: height - 1.3 * labelSize };
  const sizeFor = (text: string) => Math.floor(Math.min(room.height, room.width / widthInEms(text)));
  const lineHeight = sizeFor(widest);
  const fontSize = Math.min(lineHeight, sizeFor(value));
  const style = [styles.box, { width, height }];
  const content = (
    <>
      <Label text={label} size={clamp(fittingSize, SMALLEST_LABEL, labelSize)} lineColor={lineColor} />
      <View style={[styles.line, styles.room]}>
        <Text testID={testID} style={[styles.figure, { color, fontSize, lineHeight }]}>
          {value}
        </Text>
        {badge}
      </View>
    </>
  );
  // As an image, label and figure are one stop for the screen reader.
  return onPress ? (
    <Pressable role="button" aria-label={spoken} onPress={onPress} style={style}>
      {content}
    </Pressable>
  ) : (
    <View role="img" aria-label={spoken} style={style}>
      {content}
    </View>
  );
}

const Label = memo(function Label({ text, size, lineColor }: { text: string; size: number; lineColor?: string }) {
  return (
    <View style={[styles.line, styles.label]}>
      {lineColor && <View style={[styles.swatch, { width: 0.7 * size, backgroundColor: lineColor }]} />}
      <CapsLabel
        level="small"
        color="grey8"
        text={`${text} `}
        numberOfLines={1}
        allowFontScaling={false}
        style={{ fontSize: size, lineHeight: Math.round(1.3 * size) }}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  box: { alignItems: 'center', outlineOffset: -2, userSelect: 'none' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  label: { maxWidth: '100%', flexShrink: 1 },
  // The labels of a row stand on one line, whatever the size of their figures.
  room: { flex: 1 },
  swatch: { ...keepsColors, height: 3, borderRadius: 1.5 },
  figure: { ...boldFace, fontVariant: ['tabular-nums'] },
});
