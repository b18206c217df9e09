/*
 * Plays a timed reveal of a suggested FTP: title, counted-up figure, change line, buttons and, if
 * scheduled, confetti. One schedule of delays drives everything: timers raise the elapsed time,
 * and each part shows once its own delay is reached.
 */
import { BasicModal } from '@app/components/modal/BasicModal';
import { Confetti } from '@app/components/motion/Confetti';
import { transition } from '@app/components/motion/transitions';
import { useCountUp } from '@app/components/motion/useCountUp';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import type { NewFtpProps } from '@app/player/prompts/promptServices';
import { FtpChangeLine, FtpChoice, FtpFigure } from '@app/widgets/ftp-detection/ftpFigures';
import { COUNT_UP_MILLISECONDS, scheduleNewFtpReveal } from '@app/widgets/ride-prompts/newFtpReveal';
import { useEffect, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';

/** Reveals the result of an FTP test step by step, and lets the rider accept it or keep the current FTP. */
export function NewFTP({ currentFtp, suggestedFtp, acceptNewFtp, rejectNewFtp }: NewFtpProps) {
  useSubscribeToLanguageChanges();
  // Computed once on mount, so its identity is stable: later renders neither restart the timers
  // nor change the plan.
  const [schedule] = useState(() => scheduleNewFtpReveal(currentFtp, suggestedFtp));
  const [elapsed, setElapsed] = useState(0);
  useEffect(() => {
    // Steps that are null get no timer. Each timer stores its planned delay, not a measured time,
    // so a step planned at 500 sees exactly 500 and its comparison holds.
    const timers = Object.values(schedule).flatMap((at: number | null) =>
      at === null ? [] : setTimeout(() => setElapsed(at), at),
    );
    // Clears the pending timers when the prompt unmounts early.
    return () => timers.forEach(clearTimeout);
  }, [schedule]);
  const counted = useCountUp(suggestedFtp, COUNT_UP_MILLISECONDS, elapsed >= schedule.countUp);

  // A null confetti time becomes Infinity, which elapsed never reaches.
  return (
    <BasicModal fullscreen removePadding transparentBackground>
      {elapsed >= (schedule.confetti ?? Infinity) && <Confetti />}
      <View style={styles.result}>
        <Revealed isShown={elapsed >= schedule.title}>
          <FtpFigure caption={tStr('New Suggested FTP')} ftp={counted} />
        </Revealed>
        <Revealed isShown={elapsed >= schedule.changeLine}>
          <FtpChangeLine from={currentFtp} to={suggestedFtp} />
        </Revealed>
      </View>
      <Revealed isShown={elapsed >= schedule.buttons} style={styles.footer}>
        <FtpChoice from={currentFtp} to={suggestedFtp} onAccept={acceptNewFtp} onKeep={rejectNewFtp} />
      </Revealed>
    </BasicModal>
  );
}

/** Keeps its room while it is hidden, so that nothing else moves when it appears. */
function Revealed({ isShown, style, ...rest }: ViewProps & { readonly isShown: boolean }) {
  // The hidden style comes last so that it wins over the caller's. Its visibility also keeps the
  // buttons from being pressed before their turn.
  return <View {...rest} style={[style, rising, !isShown && styles.hidden]} />;
}

const rising = transition('opacity, transform', 500, 'ease-out');

const styles = StyleSheet.create({
  result: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8 },
  footer: { alignSelf: 'stretch', padding: 24 },
  hidden: { opacity: 0, visibility: 'hidden', transform: [{ translateY: 16 }] },
});
