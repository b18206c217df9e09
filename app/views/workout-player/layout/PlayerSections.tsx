import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Contained } from './Contained';
import type { PlayerProps } from './playerFrame';

/** The stats, the current interval and the whole course, in equal shares of the height. */
export const PlayerSections = observer(function PlayerSections({ viewModel }: PlayerProps) {
  const { isPortrait, isPlayOverlayOpen, isScreenReaderEnabled, intensity } = viewModel;
  const isReadingIntensity = isScreenReaderEnabled && intensity.isIntensityOverlayOpen;
  return (
    <>
      <Section viewModel={viewModel} isCovered={isPlayOverlayOpen || isReadingIntensity} />
      {isPortrait && <Section viewModel={viewModel} isCovered={isPlayOverlayOpen} />}
      <Section viewModel={viewModel} isCovered={intensity.isIntensityOverlayOpen} />
    </>
  );
});

interface SectionProps extends PlayerProps {
  readonly isCovered: boolean;
  readonly children?: ReactNode;
}

function Section({ viewModel, isCovered, children }: SectionProps) {
  return (
    <View inert={isCovered} style={styles.section}>
      <Contained viewModel={viewModel} isSection>
        {children}
      </Contained>
    </View>
  );
}

const styles = StyleSheet.create({ section: { flex: 1, overflow: 'hidden' } });
