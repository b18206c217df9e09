/*
 * Plays a ride's new level as a timed sequence: the zone and its number, then the level before
 * with its change, then a row for each other zone that rose, and last the buttons. The delays come
 * from one schedule that is worked out from the CelebrationData, so the parts keep their order
 * however many rows there are. LevelCard draws the same data again without animation, both for the
 * share button and for the administrators' preview. The two layouts share Figure, MainSummary and
 * DataSummaryItem, so a change to one of these shows on the screen and in the shared picture.
 */
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { AnimateTranslateY } from '@app/components/motion/AnimateTranslateY';
import { ContainerWithConfetti } from '@app/components/motion/Confetti';
import { useCountUp } from '@app/components/motion/useCountUp';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { formatRungmark } from '@app/widgets/levels/zones';
import { WorkoutImage } from '@app/widgets/pictures/WorkoutImage';
import { CelebrationShareButton } from '@app/widgets/sharing/CelebrationShareButton';
import { ShareCardFrame, sharedContentHeight, sharedContentWidth } from '@app/widgets/sharing/ShareCardFrame';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CelebrationData } from './surveyResults';

interface CardProps {
  /**
   * Every number on the screen and on the card derives from this object; nothing here looks up a
   * level.
   */
  readonly animationData: CelebrationData;
  /**
   * Without a record the card has no workout picture, and the tracked share action carries an
   * undefined workoutId.
   */
  readonly workoutRecord?: WorkoutRecord | null;
}

/**
 * The count waits until the title has begun to appear, which happens at 250 ms.
 */
const COUNT_START_MS = 600;
const COUNT_MS = 3200;
/**
 * The gap between two neighbouring rows. The buttons wait for this much per row as well, so both
 * uses have to stay in step.
 */
const ROW_MS = 350;

/** When each part appears, in milliseconds. */
function scheduleOf({ celebrate, secondaryProgressions: { length } }: CelebrationData) {
  // Applied twice when there is something to celebrate: once between the summary and the rows, and
  // once more before the buttons.
  const pause = celebrate ? 105 : 0;
  const summary = 3100;
  // The extra second is added only when there are rows to wait for; without any, the buttons
  // follow the summary directly.
  const rows = summary + pause + (length > 0 ? 1000 : 0);
  // For a celebration with five other zones, the summary comes at 3100, the confetti at 3205, the
  // first row at 4205 and the buttons at 4205 + 1000 + 105 + 1750 = 7060. With no celebration and
  // no rows, the buttons come at 3100 + 1000 = 4100.
  return { title: 250, summary, confetti: summary + pause, rows, buttons: rows + 1000 + pause + ROW_MS * length };
}

/** Counts up to the new level, and offers it as a picture to share. */
export const SurveyCompleteCelebration = observer(function SurveyCompleteCelebration(
  props: CardProps & { readonly closeClick: () => void },
) {
  const { animationData: data, workoutRecord, closeClick } = props;
  const { mainProgressionZone, mainProgressionIncrease, secondaryProgressions } = data;
  const { isAdmin } = useContainer(MemberService).roles;
  // While this is true the still card replaces the whole animated tree. Closing the preview mounts
  // that tree afresh, whereas isCounting lives in this component and keeps its value.
  const [isPreview, setIsPreview] = useState(false);
  const [isCounting, setIsCounting] = useState(false);
  // Runs once, on mount. The cleanup cancels the timer, so that a screen closed within the first
  // 600 ms does not set state afterwards.
  useEffect(() => {
    const timer = setTimeout(() => setIsCounting(true), COUNT_START_MS);
    return () => clearTimeout(timer);
  }, []);
  // The count runs in whole tenths and is divided by 10 again for display: a final level of 5.3
  // counts to 53. This hook has to stay above the early return for the preview, because React
  // needs the same hooks in the same order on every render.
  const tenths = useCountUp(Math.round(10 * data.mainProgressionFinal), COUNT_MS, isCounting);
  const at = scheduleOf(data);
  // A function rather than an element, because the share button takes a generator; the preview
  // calls the same one, so it shows exactly what would be shared.
  const card = () => <LevelCard animationData={data} workoutRecord={workoutRecord} />;

  if (isPreview) {
    return (
      <View style={styles.centre}>
        {card()}
        <Button size="small" text="CLOSE" style={styles.closePreview} onPress={() => setIsPreview(false)} />
      </View>
    );
  }
  // Rows are keyed by their title here and in LevelCard, so two zones in one celebration must not
  // have the same title. The index sets the delay of each row: with the first at 4205, the third
  // appears at 4205 + 2 × 350 = 4905.
  return (
    <ContainerWithConfetti runConfetti={data.celebrate} confettiDelay={at.confetti}>
      <View style={styles.centre}>
        <AnimateOpacity delay={at.title}>
          <AnimateTranslateY y={24} delay={at.title} style={styles.title}>
            <Heading level="3" text={mainProgressionZone} />
            <Figure text={formatRungmark(tenths / 10)} />
          </AnimateTranslateY>
        </AnimateOpacity>
        <AnimateOpacity delay={at.summary}>
          <MainSummary animationData={data} />
        </AnimateOpacity>
        {secondaryProgressions.map(({ title, increase, finalNumber }, index) => (
          <AnimateOpacity key={title} delay={at.rows + ROW_MS * index}>
            <DataSummaryItem title={title} deltaValue={increase} endValue={finalNumber} />
          </AnimateOpacity>
        ))}
        <AnimateOpacity delay={at.buttons} style={styles.buttons}>
          <CelebrationShareButton
            screenshotGeneratorFn={card}
            trackedActionType="NewRungmarkUpdateShare"
            trackedActionValue={{
              workoutId: workoutRecord?.workoutId,
              secondaryProgressions,
              mainProgression: { mainProgressionZone, mainProgressionIncrease },
            }}
          />
          <Button type="primary" size="medium" text={tStr('Close')} onPress={closeClick} />
          {isAdmin && <Button type="temp" size="medium" text="debug" onPress={() => setIsPreview(true)} />}
        </AnimateOpacity>
      </View>
    </ContainerWithConfetti>
  );
});

/**
 * Lays the result out at the fixed size of shared content. Font scaling is turned off throughout,
 * since the member's text size would otherwise change how much fits into a frame that cannot grow.
 */
function LevelCard({ animationData: data, workoutRecord }: CardProps) {
  const size = { width: sharedContentWidth(), height: sharedContentHeight() };
  // The picture takes 40% of the height and the text is centred in what is left. Without a record
  // the text has the whole height.
  return (
    <ShareCardFrame>
      <View style={size}>
        <View style={styles.centre}>
          <Heading level="5" text={data.mainProgressionZone} allowFontScaling={false} />
          <Figure text={formatRungmark(data.mainProgressionFinal)} />
          <MainSummary animationData={data} allowFontScaling={false} />
          {data.secondaryProgressions.map(({ title, increase, finalNumber }) => (
            <DataSummaryItem
              key={title}
              title={title}
              deltaValue={increase}
              endValue={finalNumber}
              allowFontScaling={false}
            />
          ))}
        </View>
        {workoutRecord && (
          <WorkoutImage
            transparentBackground
            workoutRecord={workoutRecord}
            width={size.width}
            height={0.4 * size.height}
            preserveSvgAspectRatio="none"
          />
        )}
      </View>
    </ShareCardFrame>
  );
}

/**
 * Shared by the running count and the card. It does not follow the system's text size, because its
 * font size and line height are fixed together in the styles.
 */
function Figure({ text }: { readonly text: string }) {
  return <BodyText text={text} weight="semibold" color="white" allowFontScaling={false} style={styles.figure} />;
}

function MainSummary({ animationData, allowFontScaling }: CardProps & { readonly allowFontScaling?: boolean }) {
  const { mainProgressionFinal: endValue, mainProgressionIncrease: deltaValue } = animationData;
  // CelebrationData holds no earlier level, so it is worked back from the other two: 5.3 with an
  // increase of 2.445 gives 2.855 before formatting.
  const title = formatRungmark(endValue - deltaValue);
  return <DataSummaryItem type="slim" {...{ title, deltaValue, endValue, allowFontScaling }} />;
}

interface DataSummaryItemProps {
  readonly title: string;
  readonly deltaValue: number;
  readonly endValue: number;
  /** The title of a slim row is the level before. */
  readonly type?: 'full' | 'slim';
  readonly allowFontScaling?: boolean;
}

/**
 * Draws both kinds of row. A full row lets the title take the spare width, which pushes the
 * numbers to the right edge; a slim row is centred and puts an arrow between the old level and the
 * new one.
 */
function DataSummaryItem({ title, deltaValue, endValue, type = 'full', allowFontScaling }: DataSummaryItemProps) {
  const isSlim = type === 'slim';
  const text = { level: 'small', allowFontScaling } as const;
  return (
    <View style={[styles.row, isSlim && styles.slim]}>
      <BodyText {...text} text={title} style={!isSlim && styles.name} />
      {isSlim && <Icon name="arrow-tail-right" color="grey9" size={16} />}
      <BodyText {...text} weight="bold" color="white" text={formatRungmark(endValue)} />
      <BodyText {...text}>
        (<BodyText {...text} color="green1" text={`+${formatRungmark(deltaValue)}`} />)
      </BodyText>
    </View>
  );
}

/**
 * The tabular digits of the figure all have the same width, so the number does not shift sideways
 * while it counts.
 */
const styles = StyleSheet.create({
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  title: { alignItems: 'center' },
  figure: { fontSize: 60, lineHeight: 72, fontVariant: ['tabular-nums'] },
  row: { minWidth: 180, flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: 4 },
  slim: { justifyContent: 'center', marginBottom: 20 },
  name: { flex: 1 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 56 },
  closePreview: { position: 'absolute', top: 16, right: 16 },
});
