/*
 * Draws the strip for an annotation, with a top border, an optional icon and a one-line title in
 * the same colour. The colour comes from the id by lookup and the icon from the kind. The calendar
 * card and the form's preview both use it, so a change here shows in both.
 */
import { BodyText } from '@app/components/text/BodyText';
import { colors, keepsColors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { AnnotationTypes } from '@app/core/enumerations';
import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import { type HiatusIconProps, IllnessIcon, InjuryIcon, TimeOffIcon } from './hiatusIcons';
import { useAnnotationColor } from './useAnnotationColors';

/**
 * Partial on purpose of its type: kinds without an entry, such as notes, look up undefined and are
 * drawn without an icon.
 */
const ICONS: { readonly [type in AnnotationTypes]?: ComponentType<HiatusIconProps> } = {
  [AnnotationTypes.TimeOff]: TimeOffIcon,
  [AnnotationTypes.Injury]: InjuryIcon,
  [AnnotationTypes.Sickness]: IllnessIcon,
};

export interface AnnotationItemProps {
  readonly title: string;
  readonly typeId: AnnotationTypes;
  readonly colorId: number | undefined;
}

/** The coloured strip that stands for an annotation. */
export const AnnotationItem = observer(function AnnotationItem({ title, typeId, colorId }: AnnotationItemProps) {
  // Grey stands in when the id is undefined or has no colour.
  const color = useAnnotationColor(colorId) ?? colors.grey9;
  const HiatusIcon = ICONS[typeId];
  // Tips is added to the title of a custom plan week for display, so a week titled Base reads Base
  // Tips. The stored title is not touched.
  return (
    <View style={[styles.strip, { borderTopColor: color }]}>
      {HiatusIcon && <HiatusIcon color={color} style={styles.icon} />}
      <BodyText
        text={typeId === AnnotationTypes.CustomPlanWeek ? `${title} Tips` : title}
        level="micro"
        weight="semibold"
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
        style={[styles.title, { color }]}
      />
    </View>
  );
});

/**
 * The icon keeps its size and the title gives way, so a long title is cut off instead of squeezing
 * the icon.
 */
const styles = StyleSheet.create({
  strip: {
    ...keepsColors,
    width: '100%',
    minHeight: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    borderTopWidth: 2,
  },
  icon: { flexShrink: 0 },
  title: { flexShrink: 1 },
});
