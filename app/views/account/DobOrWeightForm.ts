/*
 * Holds the rules for a date of birth and a weight and saves the two in two steps. The values are
 * first written through MemberService, then exchanged with the web service through
 * MemberSyncService. A failure in either step ends up in the observable `failure`, and `save`
 * answers false instead of throwing. The starting values are read once from the logged-in member,
 * who must exist when the form is built.
 */
import { explainFailure } from '@app/components/failures/explainFailure';
import type { FormErrors } from '@app/components/forms/useForm';
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { lbsToKg } from '@app/core/units/conversions';
import {
  type BirthDate,
  birthDateError,
  fromBirthDate,
  toBirthDate,
  weightError,
} from '@app/domain/member/biometricRules';
import { fitnessMetricsOf } from '@app/domain/member/fitnessMetrics';
import { MemberService } from '@app/domain/member/MemberService';
import { MemberSyncService } from '@app/domain/member/MemberSyncService';
import { makeObservable, observableRef, runInAction } from 'mobx';
import { SavedMarks } from './SavedMarks';

/**
 * In milliseconds. It limits the exchange only, not the write that precedes it.
 */
const PATIENCE = 10_000;

export interface DobOrWeight {
  readonly dateOfBirth: BirthDate;
  /** In the member's unit. */
  readonly weight: number;
}

/** The two facts without which no FTP is detected: their rules, and how they are saved. Observable. */
export class DobOrWeightForm {
  readonly isMetric: boolean;
  readonly initialValues: DobOrWeight;
  /** A change is marked at once, as on the account screen, although only `save` writes it. */
  readonly marks = new SavedMarks<keyof DobOrWeight>();
  /** Why the last save failed. */
  failure: string | null = null;

  constructor(
    private readonly members = inject(MemberService),
    private readonly memberSync = inject(MemberSyncService),
    private readonly logger = inject(TaggedLogger, 'DobOrWeightForm'),
  ) {
    const member = members.loggedInMember;
    this.isMetric = member.isMetric;
    this.initialValues = {
      dateOfBirth: toBirthDate(member.dateOfBirth),
      weight: fitnessMetricsOf(member).weight,
    };
    makeObservable(this, { failure: observableRef });
  }

  /**
   * A date that fromBirthDate cannot turn into a value gets the request to choose one; the rules
   * for birth dates are applied only after that.
   */
  validate({ dateOfBirth, weight }: DobOrWeight): FormErrors<DobOrWeight> {
    return {
      dateOfBirth: fromBirthDate(dateOfBirth) ? birthDateError(dateOfBirth) : tStr('Please choose your date of birth'),
      weight: weightError(weight, this.isMetric),
    };
  }

  /** Tells whether the member has been synchronised with the new values. */
  async save({ dateOfBirth, weight }: DobOrWeight): Promise<boolean> {
    const now = utcNow();
    const isNewWeight = weight !== this.initialValues.weight;
    // Both values are converted from the member's unit: 154 lb are written as about 70 kg. For an
    // unchanged weight this is false, and spreading false adds nothing, so the weight and its date
    // stay out of the changes.
    const weighing = isNewWeight && { weightKg: this.isMetric ? weight : lbsToKg(weight), weightUpdated: now };
    const changes = { dateOfBirth: fromBirthDate(dateOfBirth), dobAssertion: now, ...weighing };
    // Stays null until the write has succeeded, so the catch can tell which step failed.
    let message: string | null = null;
    // The old failure goes before a new attempt starts.
    runInAction(() => (this.failure = null));
    try {
      await this.members.updateWithCompositePromises(changes).save;
      message = tStr(
        'Your details are saved on this device, but could not be sent. Check your network, then try again.',
      );
      const { isSent } = await this.memberSync.exchange(AbortSignal.timeout(PATIENCE));
      // An exchange can end without an error and still not have sent the changes; throwing puts
      // that case on the same path as a lost connection.
      if (!isSent) throw new Error('The web service did not take the changes');
      return true;
    } catch (failure) {
      this.logger.log('Saving the date of birth and the weight:', String(failure));
      // Code after an await runs outside the action that started it, hence the wrapper.
      runInAction(() => (this.failure = message ?? explainFailure(failure)));
      return false;
    }
  }
}
