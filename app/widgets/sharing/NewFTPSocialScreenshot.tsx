/*
 * Draws the content of a picture that celebrates a new FTP: a title, the new figure, the change
 * from the previous one and the ride's profile. The texts take their switched-off font scaling
 * from one shared constant, so the device's text size does not move the layout of the picture.
 */
import { Icon } from '@app/components/icons/Icon';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { BodyText } from '@app/components/text/BodyText';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import { getFtpChangePercentage, getFtpChangeSign, getPercentageChangeColor } from '@app/core/training/ftpChange';
import { tStr } from '@app/core/translation/tStr';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { RideProfile } from './RideProfile';

export interface NewFTPSocialScreenshotProps {
  /** A rider's first test has nothing to be compared with. */
  readonly currentFtp: number | null;
  readonly newFtp: number;
  readonly width: number;
  readonly workoutRecord: WorkoutRecord;
}

const UNSCALED = { allowFontScaling: false } as const;

/** A new FTP above the test that found it. */
export const NewFTPSocialScreenshot = observer(function NewFTPSocialScreenshot(props: NewFTPSocialScreenshotProps) {
  const { currentFtp, newFtp, width, workoutRecord } = props;
  // A previous FTP of null or 0 leaves the row of the change empty, but the row itself stays, and
  // its bottom margin still separates the figure from the profile. The profile is three by two, so
  // a width of 384 gives it a height of 256.
  return (
    <View style={styles.column}>
      <LayerTitle {...UNSCALED} text={tStr('New FTP')} level="6" style={styles.centred} />
      <BodyText {...UNSCALED} weight="semibold" color="white" testID="newFtp" style={[styles.centred, styles.ftp]}>
        <FormattedNumber value={newFtp} />
      </BodyText>
      <View style={styles.change}>{currentFtp ? <FtpChange from={currentFtp} to={newFtp} /> : null}</View>
      <RideProfile workoutRecord={workoutRecord} width={width} height={(2 * width) / 3} />
    </View>
  );
});

/**
 * Sets the previous and the new figure side by side, with the change in brackets. The sign is
 * printed by itself, which is why the percentage goes through Math.abs: a drop would otherwise
 * carry its minus into the number as well.
 */
const FtpChange = observer(function FtpChange({ from, to }: { readonly from: number; readonly to: number }) {
  const text = { ...UNSCALED, level: 'small' } as const;
  // The plain green is too dark for text on black.
  const color = getPercentageChangeColor(from, to) === 'green' ? 'green1' : 'grey10';
  return (
    <>
      <BodyText {...text} text={`${tStr('Previous FTP')} ${from}`} />
      <Icon {...UNSCALED} name="arrow-tail-right" size={12} />
      <BodyText {...text}>
        <BodyText {...text} text={String(to)} weight="bold" color="white" /> (
        <BodyText {...text} color={color}>
          {getFtpChangeSign(from, to)}
          <FormattedNumber value={Math.abs(getFtpChangePercentage(from, to))} />%
        </BodyText>
        )
      </BodyText>
    </>
  );
});

const styles = StyleSheet.create({
  column: { alignItems: 'center' },
  centred: { alignSelf: 'stretch', textAlign: 'center' },
  ftp: { fontSize: 60, lineHeight: 72 },
  change: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 30 },
});
