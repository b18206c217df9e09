/*
 * Supplies the building blocks of a workout card: an outer frame around Card, plain View pieces
 * for the regions inside it, and the texts for the title, the meta line and the race priority. The
 * pieces come from one small factory that binds their styles once and picks the landscape or the
 * portrait set at render time. Each piece chooses by its own orientation prop and nothing is
 * shared between them, so a caller has to pass the same value to the content, image and body
 * pieces. Where a part accepts a style, that style is applied last and wins over the built-in one.
 */
import { Card, type CardProps } from '@app/components/feedback/Card';
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { Heading, type HeadingProps } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import {
  CARD_PADDING,
  IMAGE_HEIGHT,
  IMAGE_WIDTH,
  MAX_TEXT_SCALING_FACTOR_SMALL,
} from '@app/components/theme/layoutConstants';
import { RacePriority } from '@app/core/enumerations';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';

export type CardOrientation = 'landscape' | 'portrait';

const PORTRAIT_IMAGE_HEIGHT = 76;

/**
 * Landscape ignores the measured width. Portrait spans it at a fixed height, and a width of 0 or
 * less falls back to IMAGE_WIDTH so that the image does not vanish. For example, ('portrait', 320)
 * gives 320 by 76, and ('portrait', 0) gives IMAGE_WIDTH by 76.
 */
export function getImageDimensions(orientation: CardOrientation, measuredWidth: number) {
  if (orientation === 'landscape') return { width: IMAGE_WIDTH, height: IMAGE_HEIGHT };
  return { width: measuredWidth > 0 ? measuredWidth : IMAGE_WIDTH, height: PORTRAIT_IMAGE_HEIGHT };
}

export interface WorkoutCardWrapperProps {
  readonly racePriority?: RacePriority | null;
  /** These win over what the frame chooses. */
  readonly cardProps?: CardProps;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

/**
 * The frame's own choices stand before the spread, so cardProps can replace the border colour, the
 * test ID and the accessible flag. The style is set after the spread and merges both sources; with
 * the order reversed, a style in cardProps would displace the style prop. Where both set the same
 * key, the style prop wins.
 */
export function WorkoutCardWrapper({ racePriority, cardProps, style, children }: WorkoutCardWrapperProps) {
  return (
    <Card
      accessible
      borderColor={racePriority ? 'red' : 'default'}
      testID={racePriority ? 'eventCard' : 'workoutCard'}
      {...cardProps}
      style={[cardProps?.style, style]}
    >
      {children}
    </Card>
  );
}

/**
 * The minimum heights of topRow and middleRow equal the line heights of title and meta, 18 and 14,
 * so a row without text keeps its room. Change them together.
 */
const styles = StyleSheet.create({
  contentBeside: { flexDirection: 'row', alignItems: 'center', padding: CARD_PADDING },
  imageBeside: { backgroundColor: colors.black, marginRight: CARD_PADDING, borderRadius: 2, overflow: 'hidden' },
  imageAbove: { backgroundColor: colors.black, overflow: 'hidden' },
  // An open ride's icon takes the room of a profile, so that the titles of a list line up.
  iconBeside: { width: IMAGE_WIDTH, height: IMAGE_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  iconAbove: { height: PORTRAIT_IMAGE_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  overlayIcons: { position: 'absolute', top: 4, left: 4 },
  overlayIcon: {
    width: 20,
    height: 20,
    marginBottom: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 2,
    backgroundColor: 'rgba(21, 21, 21, 0.85)',
  },
  bodyBeside: { flex: 1, overflow: 'hidden' },
  bodyBelow: { flexGrow: 1, overflow: 'hidden', padding: CARD_PADDING },
  topRow: { flexDirection: 'row', alignItems: 'center', minHeight: 18 },
  middleRow: { flexDirection: 'row', alignItems: 'center', columnGap: 8, minHeight: 14, marginTop: 2 },
  bottomRow: { flexDirection: 'row', minHeight: 27, marginTop: 8, overflow: 'hidden' },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 25,
    paddingHorizontal: CARD_PADDING,
    borderTopWidth: 1,
    borderTopColor: colors.grey5,
    backgroundColor: colors.grey3,
  },
  title: { flex: 1, lineHeight: 18 },
  meta: { lineHeight: 14, fontVariant: ['tabular-nums'] },
  priority: {
    width: 18,
    height: 18,
    marginLeft: 8,
    lineHeight: 18,
    textAlign: 'center',
    borderRadius: 2,
    backgroundColor: colors.red,
  },
});

interface PieceProps extends ViewProps {
  readonly orientation?: CardOrientation;
}

/**
 * Without a second argument both orientations share one style. Only the exact value 'portrait'
 * selects the portrait style, so an omitted orientation counts as landscape. Call this at module
 * level: a call during a render would make a new component type each time, and React would remount
 * everything below it.
 */
function piece(landscape: ViewStyle, portrait = landscape) {
  return function CardPiece({ orientation, style, ...rest }: PieceProps) {
    return <View {...rest} style={[orientation === 'portrait' ? portrait : landscape, style]} />;
  };
}

/**
 * The empty portrait style is needed, because leaving it out would apply the padded row to
 * portrait as well. There the image reaches the edges, and bodyBelow brings its own padding.
 */
export const WorkoutCardContent = piece(styles.contentBeside, {});
export const WorkoutCardContentImageWrapper = piece(styles.imageBeside, styles.imageAbove);
export const WorkoutCardActivityImage = piece(styles.iconBeside, styles.iconAbove);
export const OverlayIconsWrapper = piece(styles.overlayIcons);
export const OverlayIcon = piece(styles.overlayIcon);
export const WorkoutCardBody = piece(styles.bodyBeside, styles.bodyBelow);
export const WorkoutCardBodyTopRow = piece(styles.topRow);
export const WorkoutCardBodyMiddleRow = piece(styles.middleRow);
export const WorkoutCardBodyBottomRow = piece(styles.bottomRow);
export const WorkoutCardFooter = piece(styles.footer);

export function WorkoutCardTitle({ style, ...rest }: HeadingProps) {
  return (
    <Heading
      level="7"
      numberOfLines={1}
      maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
      {...rest}
      style={[styles.title, style]}
    />
  );
}

export function WorkoutCardMeta({ style, ...rest }: BodyTextProps) {
  return <BodyText level="micro" numberOfLines={1} allowFontScaling={false} {...rest} style={[styles.meta, style]} />;
}

/**
 * Indexes the enum with its own value to get the text of the badge. The badge is a fixed square of
 * 18 by 18, so font scaling is off.
 */
export function WorkoutCardRacePriority({ racePriority }: { readonly racePriority: RacePriority }) {
  return (
    <Heading
      text={RacePriority[racePriority]}
      level="8"
      role="none"
      color="white"
      allowFontScaling={false}
      style={styles.priority}
    />
  );
}
