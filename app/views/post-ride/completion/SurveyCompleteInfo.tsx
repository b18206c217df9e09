/*
 * Shows what a ride did to the rider's levels: a title for the overall change, the level of the
 * ride's own zone, a chart of the zones and a footer about FTP detection. Everything comes from
 * one SurveyInfo. The title, the extra line of thanks and the confetti depend on the change across
 * all projected zones, while MainLevel reads only the celebration data of the main zone.
 * LevelChart picks one of two ways to build its rows, according to the member's roles.
 */
import { Checkbox } from '@app/components/inputs/Checkbox';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { AnimateTranslateY } from '@app/components/motion/AnimateTranslateY';
import { ContainerWithConfetti } from '@app/components/motion/Confetti';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { PostWorkoutDetectionBlock } from '@app/slots/ftpDetection';
import { makePostWorkoutProgressionChartData } from '@app/widgets/levels/levelChartRows';
import { useProgressionOrder } from '@app/widgets/levels/levelHooks';
import { Legend, ProgressionChart, RungmarksFtp } from '@app/widgets/levels/ProgressionChart';
import { formatRungmark } from '@app/widgets/levels/zones';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SurveyInfo } from '../SurveyFlow';
import { SurveyPage } from '../SurveyPage';
import { fromSurveyOptionProjectedToChartData, getChangeType, levelIn, projectedIn } from './surveyResults';

interface InfoProps {
  readonly info: SurveyInfo;
}

/**
 * The keys are the results of getChangeType, so a new result there needs a title here. The values
 * are functions so that each text is looked up on render, in the language active then, and not
 * once when the module loads.
 */
const TITLES = {
  increase: () => tStr('Your Rungmarks Increased!'),
  none: () => tStr('Your Rungmarks Are Up-to-Date'),
  decrease: () => tStr("We've updated your Rungmarks to optimize your training"),
};

/** The level that the ride has led to in its own zone, and the rider's levels in all zones. */
export const SurveyCompleteInfo = observer(function SurveyCompleteInfo({ info }: InfoProps) {
  const { postWorkoutProjectedLevels: projectedLevels, postWorkoutDetectionCheck: check, onNext } = info;
  // Compares every projected zone with its level before the ride. The title can therefore announce
  // an increase while the main zone shows none, for example when only a secondary zone rose.
  const change = getChangeType(projectedLevels, info.initialRungmarks);
  // The footer starts to appear last, at 1000 ms, after the title at 100 and the chart at 600.
  const footer = (
    <AnimateOpacity delay={1000} style={styles.footer}>
      <PostWorkoutDetectionBlock {...{ check, projectedLevels, onNext }} />
    </AnimateOpacity>
  );
  // The confetti comes after the page so that it is drawn on top. Its layer covers the whole
  // screen, and only the pointerEvents setting in its style lets touches through to the chart and
  // the footer.
  return (
    <>
      <SurveyPage footer={footer}>
        <AnimateOpacity delay={100} duration={500} style={styles.title}>
          <Heading level="3" text={TITLES[change]()} style={styles.centred} />
          {change === 'none' && (
            <BodyText
              color="grey10"
              text={tStr('Take a moment and thank yourself for training today.')}
              style={styles.centred}
            />
          )}
          <MainLevel info={info} />
        </AnimateOpacity>
        <AnimateOpacity delay={600}>
          <AnimateTranslateY y={24} delay={600} style={styles.card}>
            <LevelChart info={info} />
          </AnimateTranslateY>
        </AnimateOpacity>
      </SurveyPage>
      <View style={styles.sky}>
        <ContainerWithConfetti runConfetti={change === 'increase'} confettiDelay={500} />
      </View>
    </>
  );
});

const MainLevel = observer(function MainLevel({ info }: InfoProps) {
  const { mainProgressionZone, mainProgressionFinal, mainProgressionIncrease: increase } = info.celebrationData;
  // A negative number brings its own minus sign, so only gains and zero get a prefix: 2.445 reads
  // "+2.4", 0 reads "±0" and -0.5 reads "-0.5" in English. The locale decides the decimal
  // separator.
  const sign = increase > 0 ? '+' : increase === 0 ? '±' : '';
  const change = sign + increase.toLocaleString(activeLanguage().locale, { maximumFractionDigits: 1 });
  // Only a gain is green; no change and a loss share the same grey. The large figure may grow with
  // the system's text size by a quarter at most.
  return (
    <View testID="mainLevel" style={styles.main}>
      <Heading role="presentation" level="1" color="white" maxFontSizeMultiplier={1.25} style={styles.figure}>
        {formatRungmark(mainProgressionFinal)}
      </Heading>
      <View style={styles.zone}>
        <BodyText level="small" color="grey9" text={tStr('Primary Workout Zone')} />
        <BodyText level="extra-large" weight="bold" color="white">
          {mainProgressionZone} (
          <BodyText level="extra-large" weight="bold" color={increase > 0 ? 'green1' : 'grey9'} text={change} />)
        </BodyText>
      </View>
    </View>
  );
});

/**
 * All hooks stand before the check of the role, so their order holds if the member's roles change
 * while the chart is shown.
 */
const LevelChart = observer(function LevelChart({ info }: InfoProps) {
  const { ftp, postWorkoutProjectedLevels: projections, initialRungmarks, workoutRecord } = info;
  const order = useProgressionOrder();
  const { roles } = useContainer(MemberService);
  const [isDebugging, setIsDebugging] = useState(false);
  if (!roles.has(Roles.RidegradesV2EarlyAccess)) {
    // The ride's own zone is passed along because only its row gets a workout target here, and
    // that target is the projected level.
    const rows = fromSurveyOptionProjectedToChartData(projections, initialRungmarks, order, info.progressionId);
    // The check on ftp ends in null and not in a bare `&&`, since an FTP of 0 would otherwise be
    // rendered as a raw number, which React Native does not accept outside a text element.
    // Highlights are turned on only if at least one row asks for them.
    return (
      <>
        {roles.isAdmin && (
          <Checkbox label="Debug" isChecked={isDebugging} onChange={setIsDebugging} style={styles.debug} />
        )}
        <View style={styles.legend}>
          {ftp ? <RungmarksFtp ftp={ftp} /> : null}
          <Legend showCurrent showWorkoutTarget labels={{ workoutTarget: tStr('Target') }} />
        </View>
        <ProgressionChart
          levels={rows}
          showInitial
          showDelta
          showWorkoutTarget
          showHighlights={rows.some(({ highlighted }) => highlighted)}
          showDebug={isDebugging}
        />
      </>
    );
  }
  // The planned workout comes first, then the one matched to the activity. With neither, or
  // without a record, the list is empty, which also turns the targets off in the chart below.
  const ridegrades = (workoutRecord?.lazyWorkout ?? workoutRecord?.lazyMatchedActivityWorkout)?.levels ?? [];
  // One row per projection. A zone without an earlier level counts as starting from 1, unlike the
  // other chart, which leaves such a zone out. The target is the workout's own level in that zone
  // and stays undefined where the workout has none.
  const rows = projections.map(({ id, value }) => ({
    progressionId: id,
    displayFinalLevel: value,
    previousDisplayLevel: levelIn(initialRungmarks, id) ?? 1,
    workoutTarget: ridegrades.find(({ progressionId }) => progressionId === id)?.value,
    keyLevel: projectedIn(info.postWorkoutProjectedKeyLevels, id),
  }));
  // The rows are still in the order of the projections; the order is handed over together with
  // them.
  return (
    <ProgressionChart
      isRide
      ftpValue={ftp}
      levels={makePostWorkoutProgressionChartData(order, rows)}
      showWorkoutTarget={ridegrades.length > 0}
    />
  );
});

/**
 * The sky style fills its parent and ignores touches; both are needed for the confetti layer.
 */
const styles = StyleSheet.create({
  debug: { alignSelf: 'flex-start' },
  title: { alignItems: 'center', gap: 8, marginBottom: 24 },
  centred: { textAlign: 'center' },
  // With large text, the zone moves below its level.
  main: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    columnGap: 16,
    marginTop: 8,
  },
  figure: isTablet ? { fontSize: 88, lineHeight: 96 } : { fontSize: 72, lineHeight: 80 },
  zone: { flexShrink: 1 },
  card: { gap: 10, padding: 20, paddingTop: 14, borderRadius: 4, backgroundColor: colors.grey2 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 16 },
  footer: { flex: 1, maxWidth: 512 },
  sky: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
