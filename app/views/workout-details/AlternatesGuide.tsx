/*
 * Points a member at the alternates with a two-step bubble laid over the workout details. The hook
 * adds up the measured heights above the button row, scrolls the row into view when the body is
 * too low, and returns where the row then stands. The component draws the first or the second step
 * around that position. The returned `measure` callbacks and `scroller` must sit on the matching
 * views, because the position is worked out from them.
 */
import Button from '@app/components/buttons/Button';
import { useLayout } from '@app/components/feedback/useLayout';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import { useMemberRoles } from '@app/domain/member/useMemberRoles';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { type ReactNode, useEffect, useRef } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';

/**
 * Equals the top padding of the alternates block in InsideWorkoutDetails, where the second bubble
 * points. Change both together.
 */
const PICKERS_BELOW_BUTTONS = 24;
/** While the guide shows, this much stays in view below the buttons. */
const PICKER_ROOM = 96;

/** Says whether the guide is due, and where the buttons stand that it points at. On a low screen it scrolls to them. */
export function useAlternatesGuide(hasAlternates: boolean) {
  // The setting stays on until the last button is pressed, so a member who leaves halfway sees the
  // guide again.
  const [isDue, setIsDue] = useMemberSetting(MemberSettingKey.ShowAlternatesGuide);
  const isTester = useMemberRoles().has(Roles.SimulatedDevices, { admin: false });
  const scroller = useRef<ScrollView>(null);
  const [body, measureBody] = useLayout();
  const [chart, measureChart] = useLayout();
  const [info, measureInfo] = useLayout();
  const [buttons, measureButtons] = useLayout();

  // The row needs a measured height above 1 first, because the bubble is placed by it.
  const isShown = hasAlternates && !!isDue && !isTester && buttons.height > 1;
  const unscrolled = chart.height + info.height;
  // Scrolls just far enough for the row and the room below it to fit. With chart 300, info 200,
  // buttons 48 and body 560 this is 500 + 48 + 96 - 560 = 84, and the row ends up at 416. A high
  // body gives a negative number, hence the 0.
  const scrolled = Math.max(0, unscrolled + buttons.height + PICKER_ROOM - body.height);
  useEffect(() => {
    if (isShown) scroller.current?.scrollTo({ y: scrolled, animated: false });
  }, [isShown, scrolled]);

  return {
    isShown,
    scroller,
    measure: { body: measureBody, chart: measureChart, info: measureInfo, buttons: measureButtons },
    buttons: { top: unscrolled - scrolled, width: buttons.width, height: buttons.height },
    finish: () => logFailureOf(setIsDue(false), 'The guide was not marked as seen'),
  };
}

export interface AlternatesGuideProps {
  /** The first step shows until the alternates are open. */
  readonly isIntro: boolean;
  /** Where the row with the Details and Alternates buttons stands in the body of the details. */
  readonly buttons: { readonly top: number; readonly width: number; readonly height: number };
  readonly onPressIntroCTA: () => void;
  readonly onPressFinalCTA: () => void;
}

/** The two steps that show a member the alternates, once. */
export function AlternatesGuide({ isIntro, buttons, onPressIntroCTA, onPressFinalCTA }: AlternatesGuideProps) {
  useSubscribeToLanguageChanges();
  if (isIntro) {
    // Shifts the caret from the centre towards the middle of the row's right half, where
    // Alternates stands. A width of 400 gives 100 - 12 = 88.
    const caretOffset = Math.round(buttons.width / 4 - 12);
    return (
      <Guide key="intro" top={buttons.top} allowPressHeight={buttons.height} caretOffset={caretOffset}>
        <Step
          title={tStr('Find similar workouts in the Alternates menu')}
          text={tStr('It’s an easy way to browse alternatives at other lengths and difficulties.')}
          action={tStr('Show Me')}
          onPress={onPressIntroCTA}
        />
      </Guide>
    );
  }
  // The new key makes React mount a fresh guide, so the opacity animation starts over. Without a
  // press band the buttons are covered, and the member cannot go back to Details during this step.
  return (
    <Guide key="final" top={buttons.top + buttons.height + PICKERS_BELOW_BUTTONS}>
      <Step
        title={tStr('Workout Length and Difficulty')}
        text={tStr('Choose your preferred duration and difficulty level with these drop-down menus.')}
        action={tStr('Got it!')}
        onPress={onPressFinalCTA}
      />
    </Guide>
  );
}

interface StepProps {
  readonly title: string;
  readonly text: string;
  readonly action: string;
  readonly onPress: () => void;
}

function Step({ title, text, action, onPress }: StepProps) {
  return (
    <>
      <Heading level="7" color="grey1" text={title} style={styles.title} />
      <BodyText level="small" color="grey6" text={text} style={styles.text} />
      <Button size="small" type="primary" text={action} onPress={onPress} style={styles.action} />
    </>
  );
}

interface GuideProps {
  /** The upper edge of what the bubble points at. */
  readonly top: number;
  /** Presses reach a band of this height below `top`, and nothing else under the guide. */
  readonly allowPressHeight?: number;
  readonly caretOffset?: number;
  readonly children: ReactNode;
}

/**
 * The upper part is at least `top` high and holds the bubble at its lower end. Both parts catch
 * presses, while the margin between them belongs to the overlay, which lets presses through.
 */
function Guide({ top, allowPressHeight = 0, caretOffset = 0, children }: GuideProps) {
  return (
    <View style={styles.overlay}>
      <View style={[styles.above, { minHeight: top }]}>
        <AnimateOpacity delay={150} style={styles.block}>
          <View role="status" style={styles.bubble}>
            {children}
          </View>
          <View style={[styles.caret, { left: caretOffset }]} />
        </AnimateOpacity>
      </View>
      <View style={[styles.below, { marginTop: allowPressHeight }]} />
    </View>
  );
}

/**
 * The caret is an empty box drawn by its borders: the white top border between transparent sides
 * forms a triangle 18 wide and 9 high that points down.
 */
const CARET = 9;

const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  above: { justifyContent: 'flex-end' },
  below: { flex: 1 },
  block: { alignItems: 'center', marginHorizontal: 24, marginBottom: 4 },
  bubble: { padding: 24, borderRadius: 2, backgroundColor: colors.white },
  caret: {
    marginTop: -1,
    borderWidth: CARET,
    borderBottomWidth: 0,
    borderColor: 'transparent',
    borderTopColor: colors.white,
  },
  title: { marginBottom: 4 },
  text: { marginBottom: 12 },
  action: { alignSelf: 'flex-start' },
});
