/*
 * Holds the shared building blocks of the activity cards: the frame, the icon, and the small texts
 * for data, labels and difficulty. A rating goes through two lookups, one for its words and one
 * for its colour, and None and HardRide come out like Moderate in both.
 */
import { Shadow } from '@app/components/feedback/Shadow';
import { Icon, type IconProps } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import type { ColorName } from '@app/components/theme/colors';
import { ActivityDifficultyRating, translateDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

const { Easy, EasyRide, Moderate, Difficult, HardIntervals, HardRide, None } = ActivityDifficultyRating;

export function getDifficultyText(difficulty: ActivityDifficultyRating): string {
  return translateDifficultyRating(difficulty === None || difficulty === HardRide ? Moderate : difficulty);
}

/**
 * Ratings that neither test names fall through to yellow2, so a new rating is yellow until it is
 * added here.
 */
export function getDifficultyColor(difficulty: ActivityDifficultyRating): ColorName {
  if (difficulty === Easy || difficulty === EasyRide) return 'green1';
  return difficulty === Difficult || difficulty === HardIntervals ? 'red2' : 'yellow2';
}

/** The frame of a card in a week. It stands out while it is dragged. */
export function SchedulingCardContainer(props: { readonly isDragging?: boolean; readonly children: ReactNode }) {
  // Left out, isDragging counts as false, which gives the medium shadow and the grey4 background.
  const { isDragging, children } = props;
  return (
    <Shadow size={isDragging ? 'large' : 'medium'} backgroundColor={isDragging ? 'grey5' : 'grey4'} style={styles.card}>
      {children}
    </Shadow>
  );
}

export interface SchedulingCardIconProps extends IconProps {
  readonly orientation?: 'portrait' | 'landscape';
}

/**
 * The caller's props are spread last, so a size or colour given there replaces the default of 32
 * or 44 and grey15. The orientation is taken out first and does not reach Icon.
 */
export function SchedulingCardIcon({ orientation = 'landscape', ...icon }: SchedulingCardIconProps) {
  return <Icon size={orientation === 'portrait' ? 44 : 32} color="grey15" {...icon} />;
}

export function SchedulingCardDifficulty({ difficulty }: { readonly difficulty: ActivityDifficultyRating }) {
  const text = getDifficultyText(difficulty);
  return <BodyText level="micro" weight="semibold" color={getDifficultyColor(difficulty)} text={text} />;
}

export function SchedulingCardData({ text }: { readonly text: string }) {
  return <BodyText level="micro" text={text} />;
}

export function SchedulingCardDataLabel({ text }: { readonly text: string }) {
  return <CapsLabel level="small" color="grey7" text={text} />;
}

const styles = StyleSheet.create({
  card: { padding: 16, gap: 12, borderRadius: 2 },
});
