import { Icon } from '@app/components/icons/Icon';
import { BasicModal } from '@app/components/modal/BasicModal';
import { FullscreenModalButtons, PrimaryButton, SecondaryButton } from '@app/components/modal/fullscreenBlocks';
import { Confetti } from '@app/components/motion/Confetti';
import { transition } from '@app/components/motion/transitions';
import { useCountUp } from '@app/components/motion/useCountUp';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { getFtpChangePercentage, getFtpChangeSign } from '@app/core/training/ftpChange';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { tStr } from '@app/core/translation/tStr';
import type { NewFtpProps } from '@app/player/prompts/promptServices';
import { COUNT_UP_MILLISECONDS, scheduleNewFtpReveal } from '@app/widgets/ride-prompts/newFtpReveal';
import { useEffect, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';

/** Reveals the result of an FTP test step by step, and lets the rider accept it or keep the current FTP. */
export function NewFTP({ currentFtp, suggestedFtp, acceptNewFtp, rejectNewFtp }: NewFtpProps) {
  useSubscribeToLanguageChanges();
  const [schedule] = useState(() => scheduleNewFtpReveal(currentFtp, suggestedFtp));
  const [elapsed, setElapsed] = useState(0);
  useEffect(() => {
    const timers = Object.values(schedule).flatMap((at: number | null) =>
      at === null ? [] : setTimeout(() => setElapsed(at), at),
    );
    return () => timers.forEach(clearTimeout);
  }, [schedule]);
  const counted = useCountUp(suggestedFtp, COUNT_UP_MILLISECONDS, elapsed >= schedule.countUp);

  const percentage = getFtpChangePercentage(currentFtp, suggestedFtp);
  const change = Math.abs(percentage).toLocaleString(activeLanguage().locale, { maximumFractionDigits: 1 });
  return (
    <BasicModal fullscreen removePadding transparentBackground>
      {elapsed >= (schedule.confetti ?? Infinity) && <Confetti />}
      <View style={styles.result}>
        <Revealed isShown={elapsed >= schedule.title} style={styles.title}>
          <Heading level="6" color="grey12" text={tStr('New Suggested FTP')} />
          <Heading role="presentation" level="1" color="white" text={String(counted)} style={styles.number} />
        </Revealed>
        <Revealed isShown={elapsed >= schedule.changeLine} style={styles.change}>
          <BodyText level="large" text={String(currentFtp)} />
          <Icon name="arrow-tail-thick-right" size={14} />
          <BodyText level="large" text={String(suggestedFtp)} />
          {Number.isFinite(percentage) && (
            <BodyText
              level="large"
              color={percentage > 0 ? 'green1' : 'grey10'}
              text={`(${getFtpChangeSign(currentFtp, suggestedFtp)}${change}%)`}
            />
          )}
        </Revealed>
      </View>
      <Revealed isShown={elapsed >= schedule.buttons} style={styles.footer}>
        <FullscreenModalButtons>
          <PrimaryButton text={tStr({ id: 'Accept FTP ({0})', values: { 0: suggestedFtp } })} onPress={acceptNewFtp} />
          <SecondaryButton
            text={tStr({ id: 'Keep Current FTP ({0})', values: { 0: currentFtp } })}
            onPress={rejectNewFtp}
          />
        </FullscreenModalButtons>
      </Revealed>
    </BasicModal>
  );
}

/** Keeps its room while it is hidden, so that nothing else moves when it appears. */
function Revealed({ isShown, style, ...rest }: ViewProps & { readonly isShown: boolean }) {
  return <View {...rest} style={[style, rising, !isShown && styles.hidden]} />;
}

const rising = transition('opacity, transform', 500, 'ease-out');

const styles = StyleSheet.create({
  result: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8 },
  title: { alignItems: 'center' },
  number: { fontSize: 96, lineHeight: 108, fontVariant: ['tabular-nums'] },
  change: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  footer: { alignSelf: 'stretch', padding: 24 },
  hidden: { opacity: 0, visibility: 'hidden', transform: [{ translateY: 16 }] },
});
