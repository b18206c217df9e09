import Button from '@app/components/buttons/Button';
import { RenderGuard } from '@app/components/failures/ErrorBoundary';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { sendError } from '@app/core/logging/errorReports';
import { tStr } from '@app/core/translation/tStr';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PlayerProps } from './playerFrame';

export interface ContainedProps extends PlayerProps {
  /** A section says that it has failed and can be tried again. An overlay only disappears. */
  readonly isSection?: boolean;
  readonly children: ReactNode;
}

/** Keeps the failure of one piece of the player away from the others, and from the ride. */
export function Contained({ viewModel, isSection = false, children }: ContainedProps) {
  useSubscribeToLanguageChanges();
  const report = (failure: unknown) => {
    viewModel.services.logger.logWithIndexing('A piece of the player could not be rendered:', failure);
    sendError(failure);
  };
  const fallback = (_: unknown, retry: () => void) =>
    isSection && (
      <View role="alert" style={styles.failure}>
        <BodyText text={tStr('This could not be shown')} />
        <Button text={tStr('Try Again')} onPress={retry} />
      </View>
    );
  return (
    <RenderGuard onFailure={report} fallback={fallback}>
      {children}
    </RenderGuard>
  );
}

const styles = StyleSheet.create({ failure: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 } });
