import { RenderGuard, useFailureReport } from '@app/components/failures/ErrorBoundary';
import { InlineFailure } from '@app/components/failures/loadFailures';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { IntervalSection } from '../charts/IntervalSection';
import { MainSection } from '../charts/MainSection';
import { StatsPanel } from '../stats/StatsPanel';
import type { PlayerProps } from './playerFrame';

/** The stats, the current interval and the whole course, in equal shares of the height. */
export const PlayerSections = observer(function PlayerSections({ viewModel }: PlayerProps) {
  const { isPortrait, isPlayOverlayOpen, isScreenReaderEnabled, intensity, motivation } = viewModel;
  const isReadingIntensity = isScreenReaderEnabled && intensity.isIntensityOverlayOpen;
  return (
    <>
      <Section isCovered={isPlayOverlayOpen || isReadingIntensity}>
        <StatsPanel viewModel={viewModel} />
      </Section>
      {isPortrait && (
        <Section isCovered={isPlayOverlayOpen || motivation.isMotivationVisible}>
          <IntervalSection viewModel={viewModel} />
        </Section>
      )}
      <Section isCovered={intensity.isIntensityOverlayOpen}>
        <MainSection viewModel={viewModel} />
      </Section>
    </>
  );
});

interface SectionProps {
  readonly isCovered: boolean;
  readonly children: ReactNode;
}

/** A section that fails shows that in its own frame, and the rest of the player keeps working. */
function Section({ isCovered, children }: SectionProps) {
  useSubscribeToLanguageChanges();
  const fallback = (_: unknown, retry: () => void) => (
    <InlineFailure text={tStr('This could not be shown')} onRetry={retry} style={styles.failure} />
  );
  return (
    <View inert={isCovered} style={styles.section}>
      <RenderGuard onFailure={useFailureReport()} fallback={fallback}>
        {children}
      </RenderGuard>
    </View>
  );
}

const styles = StyleSheet.create({
  // Unlike hidden overflow, this cannot be scrolled, which the focus on a control at the lower edge would do.
  section: { flex: 1, contain: 'paint' },
  // A section may be barely taller than the message and its button.
  failure: { padding: 0 },
});
