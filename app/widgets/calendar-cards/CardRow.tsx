import { Icon } from '@app/components/icons/Icon';
import { colors } from '@app/components/theme/colors';
import { CARD_PADDING, IMAGE_HEIGHT, IMAGE_WIDTH } from '@app/components/theme/layoutConstants';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import {
  type CardOrientation,
  OverlayIconsWrapper,
  WorkoutCardBody,
  WorkoutCardBodyBottomRow,
  WorkoutCardBodyMiddleRow,
  WorkoutCardBodyTopRow,
  WorkoutCardContent,
  WorkoutCardContentImageWrapper,
  WorkoutCardFooter,
} from '../workout-card/cardLayout';
import { type DataGroupItem, WorkoutCardDataGroups } from '../workout-card/dataGroups';
import { FOOTER_HEIGHT, ITEM_SPACING, WORKOUT_HEIGHT } from './cardHeights';

/** The frame's lines above and below belong to a card's height. */
const CARD_BORDERS = 2;

/** On a phone, the kit's picture would leave room for only two figures beside the dates. This one is smaller. */
export const CARD_PICTURE = isTablet ? { width: IMAGE_WIDTH, height: IMAGE_HEIGHT } : { width: 105, height: 56 };

export type CardStatus = 'planned' | 'completed' | 'skipped';

export interface CardRowProps extends Pick<ViewProps, 'onLayout'> {
  readonly status: CardStatus;
  readonly orientation?: CardOrientation;
  readonly isDimmed?: boolean;
  readonly picture: ReactNode;
  /** They lie over the picture's top left corner. */
  readonly badges?: ReactNode;
  readonly title: ReactNode;
  readonly meta: ReactNode;
  readonly figures: readonly DataGroupItem[];
}

/** The picture and the three lines that the cards of planned activities, rides and activities share. */
export function CardRow(props: CardRowProps) {
  const { orientation = 'landscape', isDimmed, status, picture, badges, title, meta, figures, onLayout } = props;
  return (
    <WorkoutCardContent orientation={orientation} onLayout={onLayout} style={orientation === 'landscape' && styles.row}>
      <WorkoutCardContentImageWrapper orientation={orientation} style={isDimmed && dimmed.picture}>
        {picture}
        <OverlayIconsWrapper>{badges}</OverlayIconsWrapper>
      </WorkoutCardContentImageWrapper>
      <WorkoutCardBody orientation={orientation}>
        <WorkoutCardBodyTopRow>
          {title}
          <StatusMark status={status} />
        </WorkoutCardBodyTopRow>
        <WorkoutCardBodyMiddleRow>{meta}</WorkoutCardBodyMiddleRow>
        <WorkoutCardBodyBottomRow>
          <WorkoutCardDataGroups data={figures} testID="displayMetric" />
        </WorkoutCardBodyBottomRow>
      </WorkoutCardBody>
    </WorkoutCardContent>
  );
}

/** What is still to come has no mark, but a screen reader names it. */
export function StatusMark({ status }: { readonly status: CardStatus }) {
  useSubscribeToLanguageChanges();
  const look = { size: 14, role: 'img', allowFontScaling: false, style: styles.mark } as const;
  if (status === 'completed')
    return <Icon {...look} name="checkmark-filled" color="green1" accessibilityLabel={tStr('Completed')} />;
  if (status === 'skipped')
    return <Icon {...look} name="close-filled" color="grey8" accessibilityLabel={tStr('Skipped')} />;
  return <View role="img" aria-label={tStr('Planned')} />;
}

export function CardFooter({ children }: { readonly children: ReactNode }) {
  return <WorkoutCardFooter style={styles.footer}>{children}</WorkoutCardFooter>;
}

/** The look of a `Card`, for a frame that holds buttons and so cannot be one itself. */
export const cardFrame: ViewStyle = {
  marginBottom: ITEM_SPACING,
  borderWidth: 1,
  borderColor: colors.grey4,
  borderRadius: 2,
  backgroundColor: colors.grey3,
};

/** A dimmed card loses its surface and its picture fades. Its text is never faded, so that it stays legible. */
export const dimmed = StyleSheet.create({
  surface: { backgroundColor: 'transparent' },
  picture: { opacity: 0.3 },
});

const styles = StyleSheet.create({
  row: { height: WORKOUT_HEIGHT - CARD_BORDERS, paddingVertical: 0, paddingHorizontal: CARD_PADDING },
  footer: { height: FOOTER_HEIGHT },
  mark: { marginLeft: 6 },
});
