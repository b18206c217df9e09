/*
 * Shows the outcome of one FTP detection and hands the rider's choice back through onAccept and
 * onKeep; nothing is saved here. The number counts from the current FTP to the detected one, and a
 * sentence below says why. That sentence comes from whyNow when the request carries a reason with
 * a text of its own, otherwise from explain. The chart rows are computed first, because both the
 * chart and the wording of explain depend on whether a level changes. Confetti appears only for a
 * rise.
 */
import { Confetti } from '@app/components/motion/Confetti';
import { useCountUp } from '@app/components/motion/useCountUp';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import {
  type Detection,
  PostWorkoutFtpDetectionAvailableReason as Reason,
  type ProjectedLevel,
} from '@app/core/training/ftpDetection';
import { roundRungmark } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import type { KestrelRequest } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { FtpChangeLine, FtpChoice, FtpFigure } from '@app/widgets/ftp-detection/ftpFigures';
import { ProgressionChart } from '@app/widgets/levels/ProgressionChart';
import { useProgressionChartLevels } from '@app/widgets/levels/useProgressionChartLevels';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { StepPage } from './StepPage';

const COUNT_UP = 1200;

export interface RevealProps {
  readonly request: KestrelRequest;
  readonly detection: Detection;
  readonly currentFtp: number;
  readonly onAccept: () => void;
  readonly onKeep: () => void;
}

/** The old FTP and the new, and what the new one would do to the rider's levels. */
export const Reveal = observer(function Reveal({ request, detection, currentFtp, onAccept, onKeep }: RevealProps) {
  const { ftp } = detection;
  // Only the difference is animated. From 250 to 240 the target of the count is -10, so the figure
  // ends at 250 - 10 = 240.
  const counted = currentFtp + useCountUp(ftp - currentFtp, COUNT_UP);
  // Yields undefined both for a missing list and for a zone that is not in it, so the callers can
  // fall back with ??, which keeps a real level of 0.
  const levelIn = (levels: readonly ProjectedLevel[] | undefined, zone: number) =>
    levels?.find(({ id }) => id === zone)?.value;
  const rows = useProgressionChartLevels().chartLevels.map(({ id, current: { label, value } }) => {
    // The level sent with the request comes first; the chart's own current value fills in for a
    // zone that the request lacks.
    const before = roundRungmark(levelIn(request.levels, id) ?? value);
    // A zone without a projection falls back to its level before, so it does not show up as a
    // change.
    const after = roundRungmark(levelIn(detection.projectedLevels, id) ?? before);
    return { id, initial: { label, value: before }, current: { label, value: after } };
  });
  // Compares the rounded values, so a shift that rounding swallows does not count. Zones that
  // start at 0 are left out: 0 to 1 keeps the chart hidden, while 4 to 3 in another zone brings it
  // up.
  const changesLevels = rows.some(({ initial, current }) => initial.value > 0 && initial.value !== current.value);
  return (
    <>
      <StepPage buttons={<FtpChoice from={currentFtp} to={ftp} onAccept={onAccept} onKeep={onKeep} />}>
        <View>
          <FtpFigure
            caption={request.found && whyNow(request.found.reason) ? tStr('New Suggested FTP') : tStr('Detected FTP')}
            ftp={counted}
          />
          {currentFtp > 0 && <FtpChangeLine from={currentFtp} to={ftp} />}
        </View>
        <BodyText
          level="small"
          text={(request.found && whyNow(request.found.reason)) ?? explain(currentFtp, ftp, changesLevels)}
          style={styles.centred}
        />
        {changesLevels && (
          <View style={styles.levels}>
            <BodyText level="small" weight="bold" color="white" text={tStr('Your Rungmarks at This FTP')} />
            <ProgressionChart levels={rows} showInitial showDelta />
          </View>
        )}
      </StepPage>
      {ftp > currentFtp && <Confetti />}
    </>
  );
});

/** Why the detection was made earlier than planned, if it was. */
function whyNow(reason: Reason): string | undefined {
  // The same answer picks the caption in Reveal: a text gives the suggested caption, undefined the
  // detected one.
  switch (reason) {
    case Reason.UnexpectedWorkoutFailure:
      return tStr(
        'That workout cost you more than it should. A slightly lower FTP will keep your training productive.',
      );
    case Reason.MaxedOutRungmarks:
    case Reason.SpecialtyPhaseMaxedOutRungmarks:
      return tStr("You've reached the top of your Rungmarks. A higher FTP gives you room to progress again.");
    // With undefined, the ?? in Reveal moves on to explain.
    case Reason.ItWasTime:
    case Reason.SpecialtyPhaseItWasTime:
      return undefined;
  }
}

/**
 * The order of the tests matters, since changesLevels is looked at only for a rise. From 250 to
 * 240 the text about a lower FTP wins even if levels change.
 */
function explain(from: number, to: number, changesLevels: boolean): string {
  if (to === from) return tStr('Your recent rides confirm your current FTP.');
  if (to < from) return tStr('Your recent rides suggest that a lower FTP suits you better.');
  if (!changesLevels) return tStr('Your recent rides suggest that a higher FTP suits you better.');
  // Reached only when the FTP rises and at least one level above 0 changes, for example from 250
  // to 260.
  return tStr('Workouts are harder at a higher FTP, so your Rungmarks step back to leave room for progress.');
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  levels: { alignSelf: 'stretch', gap: 8, padding: 16, borderRadius: 4, backgroundColor: colors.grey3 },
});
