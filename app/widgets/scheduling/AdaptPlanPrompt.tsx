/*
 * Asks the rider whether a custom plan should follow a change to an event, and carries the answer
 * out. AdaptPlanPrompt opens the modal with an adapt callback, and the modal tracks whether it is
 * asking, adapting or has failed. Once confirmed, the change ends in one of three ways: the plan
 * is updated, the race is added to it, or the plan builder takes over. The modal closes itself
 * after success and stays open after a failure, so that OK can be pressed again.
 */
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { inject } from '@app/core/container/inject';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import type { EventChange } from '@app/domain/scheduling/schedulingFeedback';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useState } from 'react';

interface AdaptEventModalProps {
  readonly isDelete: boolean;
  readonly adapt: () => Promise<void>;
  readonly close: () => void;
}

function AdaptEventModal({ isDelete, adapt, close }: AdaptEventModalProps) {
  useSubscribeToLanguageChanges();
  const [state, setState] = useState<'asking' | 'adapting' | 'failed'>('asking');
  const confirm = () => {
    // This also takes away the error message of an earlier try.
    setState('adapting');
    // The failure handler is the second argument of then, so it hears about adapt alone and not
    // about an error thrown by close.
    adapt().then(close, (failure: unknown) => {
      logFailure('The plan was not adapted', failure);
      setState('failed');
    });
  };
  const message = isDelete
    ? tStr("We're going to adapt your training plan to take this change into account.")
    : tStr("We're going to adapt your training plan to take this race into account.");
  return (
    <BasicModal
      title={tStr('Adapt Plan?')}
      message={message}
      isLoading={state === 'adapting'}
      secondaryLabel={tStr('Cancel')}
      onSecondary={close}
      primaryLabel={tStr('OK')}
      onPrimary={confirm}
    >
      {state === 'failed' && <FormErrorMessage text={tStr('Request failed')} />}
    </BasicModal>
  );
}

/** Offers to adapt the custom plan to an event that was added, changed or deleted. */
export class AdaptPlanPrompt {
  static readonly singleton = true;

  constructor(
    private readonly modals = inject(ModalService),
    private readonly navigation = inject(NavigationService),
    private readonly blueprint = inject(BlueprintService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
  ) {}

  openAdjustPlanModal(change: EventChange): void {
    const { modals } = this;
    // A change that adds neither an event nor a stage event counts as a deletion. This decides
    // only the wording of the message.
    const isDelete = !change.addedEventId && !change.addedStageEventId;
    const adapt = () => this.adapt(change);
    modals.open({ component: AdaptEventModal, props: { isDelete, adapt, close: modals.close } });
  }

  /**
   * isUpdate is split off here because the plan builder receives the rest of the change as route
   * parameters.
   */
  private async adapt({ isUpdate, ...change }: EventChange): Promise<void> {
    const { blueprint } = this;
    const { customPlanId, addedEventId } = change;
    const isStaged = change.addedStageEventId || change.deletedStageEventId;
    // A staged change goes to the builder in any case, so its plan is not fetched.
    const plan = isStaged ? null : await blueprint.fetchCustomPlan(customPlanId);
    // Only the plan builder can place the stages of an event.
    if (!plan || plan.StageEvents.length > 0) return this.openPlanBuilder(change);
    // The rider may have kept the race out of the plan until now.
    const { aEvents, bEvents, cEvents } = plan.Input;
    // The race may stand in any of the three lists of the plan's input.
    const isInPlan = [...aEvents, ...bEvents, ...cEvents].some(({ id }) => id === addedEventId);
    // A deletion has no addedEventId and only needs the update, as does an edited race that the
    // plan already holds. A new race, or an edited one found in none of the lists, goes on to be
    // added.
    if (!addedEventId || (isUpdate && isInPlan)) return blueprint.updateCustomPlan({ customPlanId, plan });
    const planId = await blueprint.addRaceToCustomPlan(addedEventId);
    const event = await this.plannedActivities.get(addedEventId);
    if (!planId || !event) return;
    // The planned activity is saved again with the id of the plan that took the race. This needs
    // the id returned above, so the race must be added first.
    await this.plannedActivities.save(
      this.plannedActivities.createDomainEntity({ ...event.toJS(), customPlanId: planId }),
    );
  }

  private openPlanBuilder(change: Omit<EventChange, 'isUpdate'>): void {
    const handleNavigateBack = () =>
      this.navigation.navigateToRootRoute(ROUTES.CALENDAR, { withoutFade: true, animationTypeForReplace: 'pop' });
    this.navigation.navigateToRootRoute(ROUTES.BLUEPRINT, { ...change, handleNavigateBack });
  }
}
