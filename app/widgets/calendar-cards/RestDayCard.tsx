/*
 * Draws a rest day in one of three frames around the same content: a plain view, a pressable card,
 * or a pressable part with a button next to it. Pressing opens the rest day's side panel and hands
 * on the planned activity, if there is one. The orientation chooses between a row and a column in
 * each frame. What the extra button does is left to the caller.
 */
import type { ButtonVariant } from '@app/components/buttons/StandardButton';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { Card } from '@app/components/feedback/Card';
import { onDemand } from '@app/components/feedback/onDemand';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { dayColorAdvice } from '../day-colors/DaylampBottomSheet';
import type { CardOrientation } from '../workout-card/cardLayout';
import { WORKOUT_HEIGHT } from './cardHeights';
import { RestIcon } from './cardIcons';
import { dimmed } from './CardRow';
import { cardFrame } from './CardRow';

/**
 * Made once at module level, so the cards all hand the panel service the same component. The
 * dynamic import keeps the panel's code out of this module's static imports.
 */
const RestDayView = onDemand(async () => (await import('./RestDayView')).RestDayView);

export interface RestDayCardProps {
  readonly plannedActivity?: PlannedActivity;
  readonly orientation?: CardOrientation;
  readonly isDimmed?: boolean;
  /** Adds the reason for the rest. */
  readonly isCareer?: boolean;
  /** The card cannot be pressed. */
  readonly isAdaptation?: boolean;
  /** Adds the button "Rest Today". */
  readonly addButton?: boolean;
  /**
   * This and the next two props matter only when addButton is set and isAdaptation is not, as no
   * button is drawn otherwise.
   */
  readonly onButtonClick?: () => void;
  readonly buttonDisabled?: boolean;
  readonly buttonVariant?: ButtonVariant;
  readonly style?: StyleProp<ViewStyle>;
}

export function RestDayCard(props: RestDayCardProps) {
  // The texts come from tStr during render, so the card has to render again when the language
  // changes.
  useSubscribeToLanguageChanges();
  const { plannedActivity, isDimmed, isCareer, isAdaptation, addButton, buttonVariant = 'secondary', style } = props;
  const panels = useContainer(SidePanelService);
  // A missing orientation counts as landscape.
  const isPortrait = props.orientation === 'portrait';
  const frame = [styles.card, isPortrait ? styles.column : styles.row, isDimmed && dimmed.surface, style];
  // A fragment has no layout of its own, so the element around it must set the direction, the
  // alignment and the gap between icon and text.
  const content = (
    <>
      <View style={[styles.badge, isDimmed && dimmed.picture]}>
        <RestIcon size={48} color="grey14" />
      </View>
      <View style={isPortrait ? styles.centred : styles.texts}>
        <Heading
          level="7"
          role="none"
          {...(isDimmed && { color: 'grey7' })}
          text={tStr('Rest Day')}
          maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
        />
        {isCareer && <BodyText level="small" text={dayColorAdvice(DayColor.Red)} />}
      </View>
    </>
  );
  // The activity may be undefined, for instance on a rest day that nobody planned. The panel still
  // opens, but without its footer.
  const open = () => panels.openPrimary(RestDayView, { plannedActivity });

  // Tested first, so it outranks addButton: a card with both set has neither a press nor a button.
  if (isAdaptation) return <View style={frame}>{content}</View>;
  if (!addButton) {
    return (
      <Card onPress={open} style={frame}>
        {content}
      </Card>
    );
  }
  // A button must not lie inside another one.
  return (
    <View style={frame}>
      <Card hideBorder onPress={open} style={isPortrait ? styles.beforeButtonAbove : styles.beforeButtonBeside}>
        {content}
      </Card>
      <ThemedButton
        level="small"
        variant={buttonVariant}
        text={tStr('Rest Today')}
        disabled={props.buttonDisabled}
        onPress={props.onButtonClick}
      />
    </View>
  );
}

/**
 * With the button shown, the content lies in an inner card and no longer directly in the frame.
 * The two beforeButton styles therefore repeat the gaps of the row (16) and the column (8), and
 * have to change along with them.
 */
const styles = StyleSheet.create({
  card: { ...cardFrame, alignItems: 'center' },
  row: { minHeight: WORKOUT_HEIGHT, flexDirection: 'row', gap: 16, padding: 16 },
  column: { minHeight: 165, justifyContent: 'center', gap: 8, padding: 12 },
  beforeButtonBeside: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 16 },
  beforeButtonAbove: { alignItems: 'center', gap: 8 },
  badge: { borderRadius: 24, backgroundColor: colors.grey5 },
  texts: { flex: 1 },
  centred: { alignItems: 'center' },
});
