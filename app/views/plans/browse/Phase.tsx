import { Loading } from '@app/components/feedback/Loading';
import { useContainer } from '@app/core/container/useContainer';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import type { CategoryType } from '@app/navigation/routes';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { PlansAwaited, PlansUnavailable } from './missingPlans';

export interface PhaseChoice {
  readonly categoryType: CategoryType;
  /** The name of a discipline of the specialty phase, in lower case. */
  readonly subCategoryType?: string;
  readonly isMasters?: boolean;
}

/** Selects a phase in the plan browser while it is mounted, and shows its children once the phase is loaded. */
export const Phase = observer(function Phase(props: PhaseChoice & { readonly children: ReactNode }) {
  const { categoryType, subCategoryType, isMasters = false, children } = props;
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

  // A discipline opens above the list of disciplines, which still needs the phase when the discipline closes.
  useEffect(
    () => () => (subCategoryType ? catalogue.cleanUpSubCategory() : catalogue.cleanUp()),
    [catalogue, key, subCategoryType],
  );

  if (hasFailed) return <PlansUnavailable onRetry={retry} />;
  if (!isLoaded) return <Loading />;
  return catalogue.hasPlansInPhase ? children : <PlansAwaited />;
});
