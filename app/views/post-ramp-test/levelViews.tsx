/*
 * Draws two views that follow a ramp test: one explains why levels change with a new FTP, the
 * other charts the rider's levels and bridges the wait for them. What varies comes from the shared
 * context, so neither view takes props. Both render inside one page frame, which picks the layout
 * for tablet or phone and whose button calls goToNextView. A view controls the button by its text,
 * and null means that there is none.
 */
import Button from '@app/components/buttons/Button';
import { Shadow } from '@app/components/feedback/Shadow';
import Spinner from '@app/components/feedback/Spinner';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { SidePanelFooter, SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import { ProgressionChart } from '@app/widgets/levels/ProgressionChart';
import { ProgressionIcon } from '@app/widgets/levels/ProgressionInfo';
import { getProgressionColor } from '@app/widgets/levels/zones';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { G, Path, Rect } from 'react-native-svg';
import { usePostRampTestContext } from './PostRampTestContext';

export const NewFTPInfo = observer(function NewFTPInfo() {
  // On a phone this is false, which React Native ignores as a style, so the texts there keep their
  // own alignment.
  const alignment = isTablet && styles.centred;
  return (
    <Page size={styles.narrow} buttonText={tStr('See My New Levels')}>
      <View>
        <RampAndLevels />
      </View>
      <LayerTitle level="4" color="white" text={tStr('New FTP, New Rungmarks')} style={alignment} />
      <BodyText
        text={tStr(
          'Each time you complete a Ramp Test and receive a new FTP, your Rungmarks change to accommodate future progress. The adjusted Levels are based on your recent performance, and help us give you the most effective workouts at your new FTP.',
        )}
        style={alignment}
      />
    </Page>
  );
});

/**
 * Has three states. While loading it shows a spinner and no button; after that the title tells
 * whether new levels came, and without them an extra line says that they follow with the next
 * synchronization. The chart is mounted in all three, so it can change in place when the levels
 * arrive.
 */
export const NewRungmarks = observer(function NewRungmarks() {
  const { isLoading, hasNewLevels, rungmarks } = usePostRampTestContext();
  const title = hasNewLevels ? tStr('Your New Rungmarks') : tStr('Your Rungmarks');
  const buttonText = isTablet ? tStr('Got It!') : tStr('Got It');
  // Passing null while loading removes the button, so the rider cannot press on before the wait is
  // over.
  return (
    <Page size={styles.wide} buttonText={isLoading ? null : buttonText}>
      <View style={styles.icon}>{isLoading ? <Spinner size={24} /> : <ProgressionIcon size={24} />}</View>
      <LayerTitle
        aria-live="polite"
        level="4"
        color="white"
        text={isLoading ? tStr('Calculating your levels…') : title}
        style={styles.centred}
      />
      {!isLoading && !hasNewLevels && (
        <BodyText
          text={tStr('They will be adjusted to your new FTP with the next synchronization.')}
          style={styles.centred}
        />
      )}
      <Shadow size="large" backgroundColor="grey2" style={styles.chart}>
        <ProgressionChart levels={rungmarks} isLoading={isLoading} showInitial showDelta />
      </Shadow>
    </Page>
  );
});

/** A card on a tablet, a panel with a footer on a phone. Its button leads to the next view. */
function Page(props: { readonly size: ViewStyle; readonly buttonText: string | null; readonly children: ReactNode }) {
  const { size, buttonText, children } = props;
  const { goToNextView } = usePostRampTestContext();
  // Null stays null here, and React renders nothing for it. On a tablet the empty row remains in
  // the card, on a phone the whole footer is left out.
  const button = buttonText && (
    <Button type="primary" size={isTablet ? 'medium' : 'small'} text={buttonText} onPress={goToNextView} />
  );
  // On a tablet the button is part of the card and scrolls with it. On a phone it stands in a
  // footer outside the scroll view, and size is not used at all.
  if (isTablet) {
    return (
      <ScrollView style={styles.backdrop} contentContainerStyle={styles.body}>
        <Shadow size="small" backgroundColor="grey3" style={[styles.card, size]}>
          {children}
          <View style={styles.buttonRow}>{button}</View>
        </Shadow>
      </ScrollView>
    );
  }
  return (
    <>
      <ScrollView contentContainerStyle={styles.body}>{children}</ScrollView>
      {button && (
        <SidePanelFooter>
          <SidePanelFooterSpacer />
          {button}
        </SidePanelFooter>
      )}
    </>
  );
}

/**
 * Bar heights in units of the view box. Bars are 12 wide and start 14 apart, so the tenth spans x
 * 126 to 138 and ends before the arrow at 156. Subtracting the height from 134 puts them on a
 * common ground line: the last, 118 high, starts at y 16.
 */
const RAMP_STEPS = [22, 22, 34, 46, 58, 70, 82, 94, 106, 118];
/**
 * Bar lengths, one row each, coloured by the entry of PROGRESSION_ORDER at the same index. Behind
 * each lies a faded bar 18 longer, the level before the step back. The longest reaches 198 + 104 +
 * 18 = 320, exactly the width of the view box, so a greater length would be cut off.
 */
const LEVEL_LENGTHS = [92, 74, 104, 84, 62, 48];

/** A ramp test, and levels that have stepped back after it. */
function RampAndLevels() {
  // Hidden from screen readers, as the drawing only illustrates what the text of the page says.
  return (
    <Svg viewBox="0 0 320 150" width="100%" height={200} aria-hidden>
      {RAMP_STEPS.map((height, step) => (
        <Rect
          key={step}
          x={step * 14}
          y={134 - height}
          width={12}
          height={height}
          rx={2}
          fill={step === RAMP_STEPS.length - 1 ? colors.red2 : colors.grey6}
        />
      ))}
      <Path
        d="M156 75h24m-8-8 8 8-8 8"
        fill="none"
        stroke={colors.grey10}
        strokeWidth={3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      {LEVEL_LENGTHS.map((length, row) => (
        <G key={row} transform={`translate(198 ${18 + row * 21})`} fill={getProgressionColor(PROGRESSION_ORDER[row])}>
          <Rect width={length + 18} height={10} rx={2} opacity={0.3} />
          <Rect width={length} height={10} rx={2} />
        </G>
      ))}
    </Svg>
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: colors.grey1 },
  body: { flexGrow: 1, justifyContent: 'center', gap: 16, padding: 24 },
  card: { alignSelf: 'center', gap: 16, padding: 40, borderRadius: 4 },
  narrow: { maxWidth: 540 },
  wide: { width: '85%', maxWidth: 720 },
  centred: { textAlign: 'center' },
  icon: { alignItems: 'center' },
  chart: { minHeight: 320, justifyContent: 'center', padding: 20, borderRadius: 4 },
  // The card keeps its height when the button appears.
  buttonRow: { minHeight: 48, marginTop: 8, flexDirection: 'row', justifyContent: 'center' },
});
