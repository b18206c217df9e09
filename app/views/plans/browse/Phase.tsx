import Button from '@app/components/buttons/Button';
import { Loading } from '@app/components/feedback/Loading';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import type { CategoryType } from '@app/navigation/routes';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { StyleSheet } from 'react-native';

export interface PhaseChoice {
  readonly categoryType: CategoryType;
  /** The name of a discipline of the specialty phase, in lower case. */
  readonly subCategoryType?: string;
  readonly isMasters?: boolean;
}

/** Turns the plan browser to a phase for as long as it is mounted, and shows its children once the phase is there. */
export const Phase = observer(function Phase(props: PhaseChoice & { readonly children: ReactNode }) {
  const { categoryType, subCategoryType, isMasters = false, children } = props;
  useSubscribeToLanguageChanges();
  const catalogue = useContainer(TrainingPlansService);
  const key = [categoryType, subCategoryType, isMasters].join();
  const {
    value: isLoaded,
    hasFailed,
    retry,
  } = useLoaded(key, async () => {
    await catalogue.loadAndSetupPlans({ categoryType, subCategoryType, isMasters });
    return true;
  });

  // The list of disciplines lies beneath a discipline, and keeps its phase.
  useEffect(
    () => () => (subCategoryType ? catalogue.cleanUpSubCategory() : catalogue.cleanUp()),
    [catalogue, key, subCategoryType],
  );

  if (hasFailed) return <PlansUnavailable onRetry={retry} />;
  if (!isLoaded) return <Loading />;
  // A rider can get here before the first synchronisation has brought the catalogue. It shows as soon as it arrives.
  if (catalogue.category) return children;
  return (
    <CenteredEmptyState
      icon="calendar"
      heading={tStr('No plans yet')}
      text={tStr('Training plans appear here as soon as your data has been synced.')}
    />
  );
});

export function PlansUnavailable({ onRetry }: { readonly onRetry: () => void }) {
  useSubscribeToLanguageChanges();
  return (
    <CenteredEmptyState
      icon="error"
      heading={tStr('Plans could not be loaded')}
      text={tStr('Training plans arrive when your data is synced. Check your connection and try again.')}
    >
      <Button size="small" text={tStr('Try Again')} style={styles.retry} onPress={onRetry} />
    </CenteredEmptyState>
  );
}

const styles = StyleSheet.create({
  retry: { marginTop: 16 },
});
