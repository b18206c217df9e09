import { SilentBoundary } from '@app/components/failures/ErrorBoundary';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { PlayerProps } from '../layout/playerFrame';
import { Motivation } from '../motivation/Motivation';
import { CompletedIntervalOverlay } from './CompletedIntervalOverlay';
import { ExtendIntervalOverlay, KeepPedalingToExtendCooldownOverlay } from './extensionOverlays';
import { IntensityOverlay } from './IntensityOverlay';
import { PlayOverlay } from './PlayOverlay';
import { WorkoutInstructionsOverlay } from './WorkoutInstructionsOverlay';

/** The panels over the sections, later ones above earlier ones. Each decides by itself whether it shows. */
export const OverlayHost = observer(function OverlayHost({ viewModel }: PlayerProps) {
  // A screen reader speaks the instructions, and must not be interrupted by a summary.
  const isSighted = !viewModel.isScreenReaderEnabled;
  const panels = [
    isSighted && WorkoutInstructionsOverlay,
    ExtendIntervalOverlay,
    KeepPedalingToExtendCooldownOverlay,
    IntensityOverlay,
    isSighted && CompletedIntervalOverlay,
    PlayOverlay,
    Motivation,
  ];
  return (
    <View style={styles.host}>
      {panels.map((Panel, position) => (
        <SilentBoundary key={position}>{Panel && <Panel viewModel={viewModel} />}</SilentBoundary>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({ host: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
