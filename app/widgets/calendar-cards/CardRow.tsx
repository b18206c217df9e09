import { CARD_PADDING } from '@app/components/theme/layoutConstants';
import type { ReactNode } from 'react';
import { StyleSheet, type ViewProps } from 'react-native';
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
import { FOOTER_HEIGHT, WORKOUT_HEIGHT } from './cardHeights';

/** The frame's lines above and below belong to a card's height. */
export const CARD_BORDERS = 2;

export interface CardRowProps extends Pick<ViewProps, 'onLayout'> {
  readonly orientation?: CardOrientation;
  readonly picture: ReactNode;
  /** They lie over the picture's top left corner. */
  readonly badges?: ReactNode;
  readonly title: ReactNode;
  readonly meta: ReactNode;
  readonly figures: readonly DataGroupItem[];
}

/** The picture and the three lines that the cards of planned activities, rides and activities share. */
export function CardRow({ orientation = 'landscape', picture, badges, title, meta, figures, onLayout }: CardRowProps) {
  return (
    <WorkoutCardContent orientation={orientation} onLayout={onLayout} style={orientation === 'landscape' && styles.row}>
      <WorkoutCardContentImageWrapper orientation={orientation}>
        {picture}
        <OverlayIconsWrapper>{badges}</OverlayIconsWrapper>
      </WorkoutCardContentImageWrapper>
      <WorkoutCardBody orientation={orientation}>
        <WorkoutCardBodyTopRow>{title}</WorkoutCardBodyTopRow>
        <WorkoutCardBodyMiddleRow>{meta}</WorkoutCardBodyMiddleRow>
        <WorkoutCardBodyBottomRow>
          <WorkoutCardDataGroups data={figures} testID="displayMetric" />
        </WorkoutCardBodyBottomRow>
      </WorkoutCardBody>
    </WorkoutCardContent>
  );
}

export function CardFooter({ children }: { readonly children: ReactNode }) {
  return <WorkoutCardFooter style={styles.footer}>{children}</WorkoutCardFooter>;
}

const styles = StyleSheet.create({
  row: { height: WORKOUT_HEIGHT - CARD_BORDERS, paddingVertical: 0, paddingHorizontal: CARD_PADDING },
  footer: { height: FOOTER_HEIGHT },
});
