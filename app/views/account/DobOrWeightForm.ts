import type { FormErrors } from '@app/components/forms/useForm';
import { inject } from '@app/core/container/inject';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MINIMUM_AGE, WEIGHT_RANGE_KG } from '@app/core/training/ftpDetection';
import { tStr } from '@app/core/translation/tStr';
import { kgToLbs, lbsToKg, roundUnits } from '@app/core/units/conversions';
import { MemberService } from '@app/domain/member/MemberService';
import { MemberSyncService } from '@app/domain/member/MemberSyncService';
import { makeObservable, observableRef, runInAction } from 'mobx';
import moment from 'moment';

const WEIGHT_RANGE_LBS = { min: 50, max: 500 };
const PATIENCE = 10_000;

/** A part is null until it is picked. January is month 0. */
export type BirthDate = Readonly<Record<'year' | 'month' | 'day', number | null>>;

export interface DobOrWeight {
  readonly dateOfBirth: BirthDate;
  /** In the member's unit. */
  readonly weight: number | null;
}

function toDate({ year, month, day }: BirthDate): DateTime | null {
  return year === null || month === null || day === null ? null : moment.utc({ year, month, day });
}

/** The two facts without which no FTP is detected: their rules, and how they are saved. Observable. */
export class DobOrWeightForm {
  readonly isMetric: boolean;
  readonly initialValues: DobOrWeight;
  /** Why the last save has not led on. */
  failure: string | null = null;

  constructor(
    private readonly members = inject(MemberService),
    private readonly memberSync = inject(MemberSyncService),
    private readonly logger = inject(TaggedLogger, 'DobOrWeightForm'),
  ) {
    const { isMetric, weightKg, dateOfBirth } = members.loggedInMember;
    const born = dateOfBirth?.clone().utc();
    this.isMetric = isMetric;
    this.initialValues = {
      dateOfBirth: { year: born?.year() ?? null, month: born?.month() ?? null, day: born?.date() ?? null },
      weight: weightKg ? roundUnits(isMetric ? weightKg : kgToLbs(weightKg), 1) : null,
    };
    makeObservable(this, { failure: observableRef });
  }

  /** A date that is not fully picked yet is no error. */
  validate({ dateOfBirth, weight }: DobOrWeight): FormErrors<DobOrWeight> {
    const errors: Partial<Record<keyof DobOrWeight, string>> = {};
    const born = toDate(dateOfBirth);
    if (born && !born.isValid()) errors.dateOfBirth = tStr('This month has no such day');
    else if (born?.isAfter(utcNow().subtract(MINIMUM_AGE, 'years')))
      errors.dateOfBirth = tStr('You must be at least 13 years old to use Kestrel');

    const { min, max } = this.isMetric ? WEIGHT_RANGE_KG : WEIGHT_RANGE_LBS;
    if (weight === null || weight < min || weight > max) {
      const unitsLabel = this.isMetric ? tStr('kg') : tStr('lbs');
      errors.weight = tStr({
        id: 'Weight must be between {min} and {max} {unitsLabel}',
        values: { min, max, unitsLabel },
      });
    }
    return errors;
  }

  isComplete(values: DobOrWeight): boolean {
    return toDate(values.dateOfBirth) !== null && Object.keys(this.validate(values)).length === 0;
  }

  /** Tells whether the member has been synchronised with the new values. */
  async save({ dateOfBirth, weight }: DobOrWeight): Promise<boolean> {
    const now = utcNow();
    const isNewWeight = weight !== null && weight !== this.initialValues.weight;
    const weighing = isNewWeight && { weightKg: this.isMetric ? weight : lbsToKg(weight), weightUpdated: now };
    const changes = { dateOfBirth: toDate(dateOfBirth), dobAssertion: now, ...weighing };
    let message = tStr('Something went wrong, please try again.');
    runInAction(() => (this.failure = null));
    try {
      await this.members.updateWithCompositePromises(changes, { sync: false }).save;
      message = tStr(
        'Your details are saved on this device, but could not be sent. Check your network, then try again.',
      );
      await this.memberSync.sync(AbortSignal.timeout(PATIENCE));
      return true;
    } catch (failure) {
      this.logger.log('Saving the date of birth and the weight:', String(failure));
      runInAction(() => (this.failure = message));
      return false;
    }
  }
}
