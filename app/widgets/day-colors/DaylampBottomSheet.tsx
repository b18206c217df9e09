/*
 * Warns the rider on a red or yellow training day and holds back an action until they confirm it.
 * The action handed to the guard hook travels in the sheet's props to the secondary button, and it
 * runs only if the rider presses that button. Title and advice each test for red alone, so any
 * other colour gets the milder text. The sheet keeps no state of its own: opening and closing both
 * go through BottomSheetService.
 */
import { UrlService } from '@app/api/UrlService';
import { BottomSheetHeader } from '@app/components/bottom-sheet/BottomSheetHeader';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import LinkText from '@app/components/buttons/LinkText';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';
import { dlColorName, DlIcon } from './dayColorMarks';

/**
 * The values are functions, so the translation is looked up when the sheet renders. Plain strings
 * would stay in the language that was active when the module loaded.
 */
const ACTION_TEXTS = {
  'load-workout': () => tStr('Load Anyway'),
  'view-details': () => tStr('View Details'),
  'add-activity': () => tStr('Add Anyway'),
};

/**
 * Taken from the keys of the table, so a new action needs only an entry there and a misspelt one
 * does not compile.
 */
type GuardedAction = keyof typeof ACTION_TEXTS;

export interface DaylampBottomSheetProps {
  readonly daylampColor: DayColor;
  /** What the rider wanted to do. The sheet offers to go ahead with it. */
  readonly secondaryAction?: () => void;
  /**
   * Has an effect only together with secondaryAction. If it is left out, the button reads "Load
   * Anyway".
   */
  readonly secondaryActionText?: GuardedAction;
  /**
   * This component calls it only from the "Got it!" button, not when the rider goes ahead with the
   * secondary action.
   */
  readonly onClose?: () => void;
}

export const dayColorTitle = (color: DayColor): string => (color === DayColor.Red ? tStr('Warning') : tStr('Caution'));

export function dayColorAdvice(color: DayColor): string {
  return color === DayColor.Red
    ? tStr('Your recent training stress is very high. This is a recommended rest day to prevent long-term fatigue.')
    : tStr('Your recent training stress is high. This is a recommended endurance day to reduce intensity.');
}

/** Explains a red or yellow day. */
export function DaylampBottomSheet(props: DaylampBottomSheetProps) {
  useSubscribeToLanguageChanges();
  const { daylampColor, secondaryAction, secondaryActionText = 'load-workout', onClose } = props;
  const sheet = useContainer(BottomSheetService);
  const urls = useContainer(UrlService);
  // Builds a press handler. The sheet is closed before the callback runs, so a callback that opens
  // another sheet through the same service does not have that one closed straight after. The
  // callback may be missing, as onClose is optional, and then the press just closes the sheet.
  const closeAnd = (then?: () => void) => () => {
    sheet.close();
    then?.();
  };
  return (
    <View style={[styles.sheet, safeArea('Bottom')]}>
      <BottomSheetHeader setAccessibilityFocusOnMount>
        <View style={styles.title}>
          <DlIcon dlColor={daylampColor} />
          <Heading level="8" role="none" text={dayColorTitle(daylampColor)} color={dlColorName(daylampColor)} />
        </View>
      </BottomSheetHeader>
      <View style={styles.body}>
        <BodyText style={styles.advice}>
          {dayColorAdvice(daylampColor)}{' '}
          <LinkText text={tStr('Learn More')} url={urls.daylampUrl()} level="medium" hasUnderline isInline />
        </BodyText>
        {secondaryAction && (
          <ThemedButton
            variant="secondary"
            level="large"
            stretch="fullWidth"
            text={ACTION_TEXTS[secondaryActionText]()}
            onPress={closeAnd(secondaryAction)}
          />
        )}
        <ThemedButton
          variant="primary"
          level="large"
          stretch="fullWidth"
          text={tStr('Got it!')}
          onPress={closeAnd(onClose)}
        />
      </View>
    </View>
  );
}

/**
 * The service is fetched during render, so the returned function can be called from a press
 * handler, where hooks are not allowed. It is a new function on each render, so it should not
 * serve as an effect dependency.
 */
export function useDaylampBottomSheet(): (props: DaylampBottomSheetProps) => void {
  const sheet = useContainer(BottomSheetService);
  return (props) => sheet.open(DaylampBottomSheet, props, { withOverlay: true });
}

/** Returns a function that runs an action at once, unless the day is red: then the rider is warned first. */
export function useRedDayGuard(daylampColor: DayColor | null | undefined) {
  // The hook is called whatever the colour, and the colour is tested only when the returned
  // function is called. With Yellow, null or undefined, a call with 'add-activity' runs the action
  // before it returns. With Red the same call only opens the sheet, whose button then reads "Add
  // Anyway".
  const warn = useDaylampBottomSheet();
  return (secondaryActionText: GuardedAction, action: () => void): void =>
    daylampColor === DayColor.Red ? warn({ daylampColor, secondaryActionText, secondaryAction: action }) : action();
}

const styles = StyleSheet.create({
  sheet: { backgroundColor: colors.grey3 },
  title: { flexDirection: 'row', alignItems: 'center', columnGap: 8 },
  body: { padding: 16, rowGap: 12 },
  advice: { marginBottom: 8 },
});
