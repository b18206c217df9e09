/*
 * Shows an FTP in large digits, the step from the old value to the new one, and the buttons that
 * decide between them. Nothing here stores an FTP; the choice is only reported through the
 * callbacks. Throughout, from is the current value and to is the proposed one, and exchanging them
 * would swap the figures on the buttons.
 */
import { Icon } from '@app/components/icons/Icon';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { FullscreenModalButtons, PrimaryButton, SecondaryButton } from '@app/components/modal/fullscreenBlocks';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { getFtpChangePercentage, getFtpChangeSign } from '@app/core/training/ftpChange';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

// A new FTP looks the same whether a test or a detection has found it.

interface FtpChange {
  readonly from: number;
  readonly to: number;
}

/**
 * String() shows the number without grouping and with whatever decimals it has, so any rounding
 * must happen before it gets here.
 */
export function FtpFigure({ caption, ftp }: { readonly caption: string; readonly ftp: number }) {
  return (
    <View style={styles.figure}>
      <LayerTitle level="6" color="grey12" text={caption} />
      <Heading role="presentation" level="1" color="white" text={String(ftp)} style={styles.number} />
    </View>
  );
}

export function FtpChangeLine({ from, to }: FtpChange) {
  useSubscribeToLanguageChanges();
  // If this is not a finite number, the line shows just the two values and leaves out the bracket.
  // Only a rise is green; no change and a fall are both grey.
  const percentage = getFtpChangePercentage(from, to);
  // Formatted without its sign, because getFtpChangeSign supplies that in front. At most one
  // decimal is kept: in English 4.26 becomes 4.3, and 5 stays 5.
  const change = Math.abs(percentage).toLocaleString(activeLanguage().locale, { maximumFractionDigits: 1 });
  return (
    <View style={styles.change}>
      <BodyText level="large" text={String(from)} />
      <Icon name="arrow-tail-thick-right" size={14} />
      <BodyText level="large" text={String(to)} />
      {Number.isFinite(percentage) && (
        <BodyText
          level="large"
          color={percentage > 0 ? 'green1' : 'grey10'}
          text={`(${getFtpChangeSign(from, to)}${change}%)`}
        />
      )}
    </View>
  );
}

/** There is nothing to choose where the FTP is confirmed. */
export function FtpChoice({ from, to, onAccept, onKeep }: FtpChange & Record<'onAccept' | 'onKeep', () => void>) {
  useSubscribeToLanguageChanges();
  // From 250 to 260 both buttons appear, with 260 on the first and 250 on the second. From 250 to
  // 250 only the first is left, and it still calls onAccept.
  return (
    <FullscreenModalButtons>
      <PrimaryButton text={tStr({ id: 'Accept FTP ({0})', values: { 0: to } })} onPress={onAccept} />
      {from !== to && (
        <SecondaryButton text={tStr({ id: 'Keep Current FTP ({0})', values: { 0: from } })} onPress={onKeep} />
      )}
    </FullscreenModalButtons>
  );
}

/**
 * Tabular digits are all equally wide, so the large figure keeps its width when one digit replaces
 * another.
 */
const styles = StyleSheet.create({
  figure: { alignItems: 'center' },
  number: { fontSize: 96, lineHeight: 108, fontVariant: ['tabular-nums'] },
  change: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
});
