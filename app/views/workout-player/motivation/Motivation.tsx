/*
 * Draws the survey that asks how motivated the rider is, as a panel over the middle band of the
 * player. The survey object on the view model decides whether the panel shows and which step it is
 * in; this code draws that step and passes the chosen face back to it. Below the faces, a footnote
 * shows either the running count or a reassurance with a link to an explanation. From there the
 * rider can go on to the settings.
 */
import { TouchTarget } from '@app/components/buttons/TouchTarget';
import { CircleCheckmark } from '@app/components/feedback/CircleCheckmark';
import { useLayer } from '@app/components/layers/useLayer';
import { BasicModal } from '@app/components/modal/BasicModal';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { Trans } from '@app/components/translation/Trans';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { Circle, Path, Svg } from 'react-native-svg';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import type { WorkoutPlayerViewModel } from '../model/WorkoutPlayerViewModel';
import { Overlay } from '../overlays/Overlay';
import { MotivationSurveyResponse } from './MotivationSurvey';

/** The faces are drawn, because not every device has a font with emoji. The mouths lie on a square of 48. */
const FACES = [
  { label: 'No Motivation', response: MotivationSurveyResponse.NoMotivation, mouth: 'M15 35q9-14 18 0z' },
  { label: 'Little Motivation', response: MotivationSurveyResponse.LowMotivation, mouth: 'M16 34q8-7 16 0' },
  { label: 'Average Motivation', response: MotivationSurveyResponse.SomeMotivation, mouth: 'M16 32h16' },
  { label: 'Elevated Motivation', response: MotivationSurveyResponse.HeightenedMotivation, mouth: 'M16 30q8 7 16 0' },
  { label: 'High Motivation', response: MotivationSurveyResponse.HighMotivation, mouth: 'M14 28q10 17 20 0z' },
];

/**
 * Scaling is off because the panel shares the screen with the charts and has little room to grow.
 */
const fixedSize = { allowFontScaling: false };
const note = { ...fixedSize, level: 'small', color: 'grey9' } as const;

/**
 * An answer leads from the faces through "storing" to the confirmation, which stays for 3 seconds
 * before the step becomes "closed" and the panel disappears. If storing fails, the step returns to
 * "asking" with the faces still in place.
 */
export const Motivation = observer(function Motivation({ viewModel }: PlayerProps) {
  const { motivation } = viewModel;
  const panel = useRef<View>(null);
  // Has to run before the early return, since React needs the same hooks in the same order at
  // every render. The step is passed too, because the pressed face vanishes with the question and
  // the focus must not be lost with it.
  useLayer(panel, motivation.isMotivationVisible, motivation.step);
  if (!motivation.isMotivationVisible) return null;
  const question = tStr('How motivated are you to train today?');
  // While the answer is being stored this is still false, so the faces remain on screen. A second
  // tap in that time has no effect, because the survey accepts an answer in the step "asking" and
  // in no other.
  const isConfirming = motivation.step === 'confirming';
  // The two contents have different keys, so React mounts the confirmation afresh and its fade
  // runs, where it would otherwise reuse the element of the question. The group loses its label
  // with the question, and the heading with the role of a status speaks instead.
  return (
    <Overlay
      ref={panel}
      tabIndex={-1}
      role="group"
      aria-label={isConfirming ? undefined : question}
      style={[bandsOf(viewModel).middle, styles.layer]}
    >
      {isConfirming ? (
        <AnimateOpacity key="confirmation" style={styles.content}>
          <CircleCheckmark size={32} />
          <Heading {...fixedSize} role="status" level="7" text="Your response has been submitted." />
        </AnimateOpacity>
      ) : (
        <AnimateOpacity key="question" delay={200} style={styles.content}>
          <Heading {...fixedSize} level="7" text={question} style={styles.centred} />
          <View style={styles.faces}>
            {FACES.map(({ label, response, mouth }) => (
              <TouchableOpacity
                key={label}
                role="button"
                aria-label={label}
                onPress={() => void motivation.answer(response)}
                style={styles.face}
              >
                <Face mouth={mouth} />
              </TouchableOpacity>
            ))}
          </View>
          <Footnote viewModel={viewModel} />
        </AnimateOpacity>
      )}
    </Overlay>
  );
});

/**
 * A path that ends in "z" is closed and gets filled as an open mouth; the others are bare strokes.
 * As y grows downwards, "M16 30q8 7 16 0" runs from (16, 30) to (32, 30) and sags to 33.5 in the
 * middle, which makes a smile. A negative second number, as in "q8-7", bends the line up into a
 * frown.
 */
function Face({ mouth }: { readonly mouth: string }) {
  const ink = colors.grey1;
  return (
    <Svg aria-hidden width={44} height={44} viewBox="0 0 48 48">
      <Circle cx={24} cy={24} r={23} fill={colors.yellow2} />
      <Circle cx={17} cy={19} r={2.8} fill={ink} />
      <Circle cx={31} cy={19} r={2.8} fill={ink} />
      <Path
        d={mouth}
        fill={mouth.endsWith('z') ? ink : 'none'}
        stroke={ink}
        strokeWidth={3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

/**
 * An observer of its own, so that a tick of the count redraws this line and not the faces.
 */
const Footnote = observer(function Footnote({ viewModel }: PlayerProps) {
  const { secondsLeft } = viewModel.motivation;
  // The count starts at 15 when the ride does and reaches 0 after 15 seconds; the zero stays for
  // 200 ms until the survey closes. Before the start, or when the count is null, the text below is
  // shown instead.
  if (viewModel.hasStartedAtLeastOnce && secondsLeft !== null) {
    // Takes the place of the <0> tags in both texts. It needs a key because it stands in an array.
    const bold = [<BodyText key="seconds" {...note} weight="bold" />];
    return (
      <BodyText {...note} style={styles.centred}>
        {secondsLeft === 1 ? (
          <Trans id="Survey will auto-close in <0>1 second</0>." components={bold} />
        ) : (
          <Trans
            id="Survey will auto-close in <0>{secondsLeft} seconds</0>."
            values={{ secondsLeft }}
            components={bold}
          />
        )}
      </BodyText>
    );
  }
  return (
    <View style={styles.footnote}>
      <BodyText {...note} text={tStr("Don't worry, this won't affect your workout.")} style={styles.centred} />
      <TouchableOpacity role="button" onPress={() => explain(viewModel)}>
        <TouchTarget />
        <BodyText {...note} text={tStr('Learn More')} weight="semibold" color="grey14" numberOfLines={1} />
      </TouchableOpacity>
    </View>
  );
});

/**
 * The dialog closes before the settings are asked for, so that the two are not open together. The
 * settings then open through the same method as elsewhere on the player, and the same event is
 * tracked. The close function is passed on bare as well, so it has to work without its receiver.
 */
function explain(viewModel: WorkoutPlayerViewModel): void {
  const { modals } = viewModel.services;
  const openSettings = () => {
    modals.close();
    viewModel.navigateToSettings();
  };
  modals.open({
    component: BasicModal,
    props: {
      title: tStr("What's This?"),
      message: tStr(
        "This survey won't change your workouts, but may be used to train Tidewise in the future. You can turn this off in your ride settings.",
      ),
      primaryLabel: tStr('Got it!'),
      onPrimary: modals.close,
      secondaryLabel: tStr('Settings'),
      onSecondary: openSettings,
    },
  });
}

const styles = StyleSheet.create({
  // In a short window the question needs more than its third, and takes it from the course and not from the figures.
  layer: { backgroundColor: colors.grey3, outlineWidth: 0, minHeight: 'min-content' as 'auto' },
  content: { alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  centred: { textAlign: 'center' },
  faces: { flexDirection: 'row' },
  face: { padding: 8 },
  footnote: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 4 },
});
