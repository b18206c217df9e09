import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { IntervalSection } from '../charts/IntervalSection';
import { MainSection } from '../charts/MainSection';
import { StatsPanel } from '../stats/StatsPanel';
import { Contained } from './Contained';
import type { PlayerProps } from './playerFrame';

/** The stats, the current interval and the whole course, in equal shares of the height. */
export const PlayerSections = observer(function PlayerSections({ viewModel }: PlayerProps) {
  const { isPortrait, isPlayOverlayOpen, isScreenReaderEnabled, intensity } = viewModel;
  const isReadingIntensity = isScreenReaderEnabled && intensity.isIntensityOverlayOpen;
  return (
    <>
      <Section viewModel={viewModel} isCovered={isPlayOverlayOpen || isReadingIntensity}>
        <StatsPanel viewModel={viewModel} />
      </Section>
      {isPortrait && (
        <Section viewModel={viewModel} isCovered={isPlayOverlayOpen}>
          <IntervalSection viewModel={viewModel} />
        </Section>
      )}
      <Section viewModel={viewModel} isCovered={intensity.isIntensityOverlayOpen}>
        <MainSection viewModel={viewModel} />
      </Section>
    </>
  );
});

interface SectionProps extends PlayerProps {
  readonly isCovered: boolean;
  readonly children: ReactNode;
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
