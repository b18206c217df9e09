/*
 * Gives a ride one view of the current member, turning stored negatives such as hidden and muted
 * into enabled flags and filling in a default where the member or a value is absent. The member
 * service remains the owner of the data, and changes are handed on to it. The only state kept here
 * is the screen reader flag, which follows the platform.
 */
import { inject } from '@app/core/container/inject';
import type { FitnessThresholdSource } from '@app/core/enumerations';
import { MemberService } from '@app/domain/member/MemberService';
import { browserScreenReader } from '@platform/screen-reader/browserScreenReader';
import { action, computed, makeObservable, observable } from 'mobx';

export interface RideSettings {
  readonly isPedalToPlayEnabled: boolean;
  readonly isWorkoutTextEnabled: boolean;
  readonly isWorkoutTextSoundEnabled: boolean;
  readonly isWorkoutIntervalSoundEnabled: boolean;
  readonly audioVolume: number;
  /** In seconds. */
  readonly powerSmoothingPeriod: number;
}

/** The part of the member that a ride reads and writes, with a default for everything unset. Observable. */
export class MemberServiceWrapper {
  static readonly singleton = true;

  private hasScreenReader = false;

  constructor(
    private readonly members: Pick<MemberService, 'current' | 'update' | 'updateFtp'> = inject(MemberService),
  ) {
    makeObservable<this, 'hasScreenReader'>(this, { settings: computed, hasScreenReader: observable });
    // The listener and the promise both call this later, outside any MobX action, so the write is
    // wrapped in one.
    const follow = action((isEnabled: boolean) => void (this.hasScreenReader = isEnabled));
    // Listening starts before the present state is asked for, so a change in between is not
    // missed. Until one of them answers, the flag is false.
    browserScreenReader.onChange(follow);
    void browserScreenReader.isEnabled().then(follow);
  }

  /**
   * Only null and undefined give way to a default, so a stored volume of 0 stays 0.
   */
  get settings(): RideSettings {
    const member = this.members.current;
    return {
      isPedalToPlayEnabled: member?.isCadenceTriggeringPermitted ?? true,
      isWorkoutTextEnabled: !member?.isWorkoutTextHidden,
      isWorkoutTextSoundEnabled: !member?.isWorkoutTextSoundMuted,
      isWorkoutIntervalSoundEnabled: !member?.isSoundMuted,
      audioVolume: member?.intervalBeepVolume ?? 1,
      powerSmoothingPeriod: member?.powerSmoothingPeriod ?? 0,
    };
  }

  get canDoGroupWorkout(): boolean {
    return this.members.current?.canDoGroupWorkout ?? false;
  }

  /**
   * Without a member the guide counts as hidden.
   */
  get hideGroupWorkoutGuide(): boolean {
    const member = this.members.current;
    return !member || Boolean(member.memberSettings?.hideGroupWorkoutGuide);
  }

  get isWorkoutTextHidden(): boolean {
    return !this.settings.isWorkoutTextEnabled;
  }

  get weightKg(): number | null {
    return this.members.current?.weightKg ?? null;
  }

  async setIsWorkoutTextHidden(isWorkoutTextHidden: boolean): Promise<void> {
    await this.members.update({ isWorkoutTextHidden });
  }

  /** The synchronisation after the ride takes the new FTP to the web service. */
  setMemberFtp(ftp: number, source: FitnessThresholdSource): Promise<void> {
    return this.members.updateFtp(ftp, source);
  }

  isScreenReaderEnable(): boolean {
    return this.hasScreenReader;
  }
}
