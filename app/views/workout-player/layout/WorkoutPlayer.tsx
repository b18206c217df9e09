/*
 * Lays out the whole player: header, sections with their overlays, device notice and footer in one
 * container, with the tour and the closing loader as siblings above it. That split lets the
 * container become inert while the tour or the loader stays usable. The view model is handed down
 * to the pieces, and this component itself reads only what decides about the loader and the tour.
 * The notice and the tour each have their own boundary, so a failure in one does not take the
 * player down.
 */
import Button from '@app/components/buttons/Button';
import { SilentBoundary } from '@app/components/failures/ErrorBoundary';
import Spinner from '@app/components/feedback/Spinner';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { ChooseDeviceNotice } from '@app/slots/devices';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { RideEnding } from '../ending/RideEnding';
import { OverlayHost } from '../overlays/OverlayHost';
import { TourOverlay } from '../tour/TourOverlay';
import type { PlayerProps } from './playerFrame';
import { PlayerSections } from './PlayerSections';
import { WorkoutPlayerFooter } from './WorkoutPlayerFooter';
import { WorkoutPlayerHeader } from './WorkoutPlayerHeader';

/** The ride on screen. Each piece observes its own values, so a tick never renders this component. */
export const WorkoutPlayer = observer(function WorkoutPlayer({ viewModel }: PlayerProps) {
  const { isWorkoutCompleteLoaderShown } = viewModel.ending;
  // The tour blocks the controls beneath it only while a screen reader is on. Otherwise they stay
  // reachable during the tour.
  const isReadingTour = viewModel.isScreenReaderEnabled && viewModel.tour.isActive;
  return (
    <View testID="workoutPlayer" style={[styles.player, safeArea('Left', 'Right', 'Bottom')]}>
      <View inert={isReadingTour || isWorkoutCompleteLoaderShown} style={styles.fill}>
        <WorkoutPlayerHeader viewModel={viewModel} />
        <View role="main" style={styles.fill}>
          <PlayerSections viewModel={viewModel} />
          <OverlayHost viewModel={viewModel} />
        </View>
        <SilentBoundary>
          <ChooseDeviceNotice />
        </SilentBoundary>
        <WorkoutPlayerFooter viewModel={viewModel} />
      </View>
      <SilentBoundary>
        <TourOverlay viewModel={viewModel} />
      </SilentBoundary>
      {isWorkoutCompleteLoaderShown && <WorkoutCompletedLoader ending={viewModel.ending} />}
    </View>
  );
});

/**
 * Covers the player while the finished ride is processed. It must stay outside the inert
 * container, or its button could not be pressed.
 */
const WorkoutCompletedLoader = observer(function WorkoutCompletedLoader({ ending }: { readonly ending: RideEnding }) {
  useSubscribeToLanguageChanges();
  // Until this is true there is only the spinner and the analysis text. Afterwards the saved
  // message and the button join them, and on a tablet the analysis text drops from level 5 to 7,
  // since the saved message takes the larger size.
  const { canGoOn } = ending;
  return (
    <View style={styles.loader}>
      <Spinner size={isTablet ? 48 : 24} />
      <View role="status" style={styles.progress}>
        {canGoOn && <Heading level={isTablet ? '5' : '7'} text={tStr('Your ride has been saved')} />}
        <Heading level={isTablet && !canGoOn ? '5' : '7'} text={tStr('Analyzing Workout...')} />
      </View>
      {canGoOn && <Button type="primary" text={tStr('Continue')} onPress={() => ending.goOn()} />}
    </View>
  );
});

/**
 * The loader appends `f7` to the grey as its alpha channel, roughly 97% opaque, which works only
 * while that color is written as six hex digits.
 */
const styles = StyleSheet.create({
  // A wet thumb that rests on the screen must not select the figures.
  player: { ...StyleSheet.absoluteFill, backgroundColor: colors.black, overflow: 'hidden', userSelect: 'none' },
  fill: { flex: 1 },
  loader: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: isTablet ? 28 : 16,
    padding: 12,
    backgroundColor: `${colors.grey2}f7`,
  },
  progress: { alignItems: 'center', gap: 8 },
});
