/*
 * Draws the picture of a ride: a bordered card with the name, the figures and the profile, a
 * signature below it and a logo in the corner. The sizes are fixed and do not come from the
 * window, and the texts ignore the device's text size, so the layout is the same wherever the
 * picture is made. The duration is always shown, while the other figures appear only when the ride
 * has them.
 */
import { Logo } from '@app/components/logo/Logo';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import { tStr } from '@app/core/translation/tStr';
import { durationAsTime } from '@app/core/units/clockTexts';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { RideProfile } from './RideProfile';
import { Signature } from './ShareCardFrame';

const CARD_WIDTH = 320;
/**
 * A border lies inside the width of its view, so the profile gets 320 - 2 × 6 = 308.
 */
const BORDER = 6;

/** The picture in which a ride is shared. It is four by five, the tallest shape that a feed shows uncropped. */
export const RideShareCard = observer(function RideShareCard(props: { readonly workoutRecord: WorkoutRecord }) {
  const { name, displayDuration, tss, kj, normalizedPower } = props.workoutRecord;
  // A missing figure counts as 0 and is then filtered out, so it leaves no empty column. The
  // captions also serve as React keys below and have to differ from each other.
  const figures = [
    { caption: tStr('TSS'), value: tss ?? 0 },
    { caption: tStr('kJ(Cal)'), value: kj ?? 0 },
    { caption: 'NP', value: normalizedPower ?? 0 },
  ].filter(({ value }) => value > 0);
  return (
    <View style={styles.picture}>
      <View style={styles.card}>
        <View style={styles.texts}>
          <Heading text={name} level="4" color="white" numberOfLines={1} allowFontScaling={false} />
          <View style={styles.figures}>
            <Figure caption={tStr('DURATION')}>{durationAsTime(displayDuration)}</Figure>
            {figures.map(({ caption, value }) => (
              <Figure key={caption} caption={caption}>
                <FormattedNumber value={Math.round(value)} />
              </Figure>
            ))}
          </View>
        </View>
        <RideProfile {...props} width={CARD_WIDTH - 2 * BORDER} height={164} />
      </View>
      <Signature />
      <View style={styles.badge}>
        <Logo type="icon" size={28} />
      </View>
    </View>
  );
});

/**
 * One column of the row, with the value above its caption. The value comes as children, so that a
 * finished text such as the duration and a number component can both be passed.
 */
function Figure({ caption, children }: { readonly caption: string; readonly children: ReactNode }) {
  return (
    <View style={styles.figure}>
      <BodyText level="extra-large" weight="bold" color="white" allowFontScaling={false}>
        {children}
      </BodyText>
      <CapsLabel text={caption} level="small" color="grey8" allowFontScaling={false} style={styles.caption} />
    </View>
  );
}

/**
 * The badge is positioned absolutely and takes no room in the column. The top padding of 68 keeps
 * the card clear of its 40, and the signature fills what is left below the card.
 */
const styles = StyleSheet.create({
  picture: { width: 384, height: 480, paddingTop: 68, alignItems: 'center', backgroundColor: colors.black },
  card: { width: CARD_WIDTH, borderWidth: BORDER, borderColor: colors.white },
  texts: { padding: 18, paddingBottom: 20, gap: 12 },
  figures: { flexDirection: 'row', justifyContent: 'space-between' },
  figure: { gap: 2 },
  caption: { textTransform: 'none' },
  badge: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.red,
  },
});
