import { inject } from '@app/core/container/inject';
import { clamp } from '@app/core/tools/numbers';
import { lazyEntity } from '@app/data/services/lazyEntity';
import { type Trainer, TrainerService } from '@app/domain/devices/TrainerService';
import { MemberService } from '@app/domain/member/MemberService';
import { makeAutoObservable } from 'mobx';
import { ActiveDeviceSelector } from './ActiveDeviceSelector';

const KILOMETRES_PER_MILE = 1.609344;
/** The curves are not valid below this many miles per hour. */
const SLOWEST = 3;
const HIGHEST_ESTIMATE = 1500;

/** Estimates power from the speed and the curve of the trainer that the member chose from the catalogue. Observable. */
export class SpeedwattDevice {
  static readonly singleton = true;

  constructor(
    private readonly selector = inject(ActiveDeviceSelector),
    private readonly members = inject(MemberService),
    private readonly trainers = inject(TrainerService),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get trainer(): Trainer | null {
    return lazyEntity(this.trainers, this.members.current?.trainerId || null);
  }

  get power(): number | null {
    const { trainer } = this;
    const { smoothedSpeed } = this.selector;
    if (!trainer || smoothedSpeed === null) return null;
    const mph = smoothedSpeed / KILOMETRES_PER_MILE;
    if (mph < SLOWEST) return 0;
    const { coefficientA: a, coefficientB: b, coefficientC: c, coefficientD: d } = trainer;
    return clamp(Math.round(a + b * mph + c * mph ** 2 + d * mph ** 3), 0, HIGHEST_ESTIMATE);
  }

  get hasPower(): boolean {
    return this.power !== null;
  }

  /** The rider's power comes from the estimate. */
  get isConnected(): boolean {
    return !this.selector.hasPower && this.hasPower;
  }

  get powerSource(): string | null {
    return this.trainer?.description ?? null;
  }

  get trainerManufacturer(): Trainer | null {
    return this.branch[0] ?? null;
  }

  get trainerModel(): Trainer | null {
    return this.branch[1] ?? null;
  }

  get trainerResistance(): Trainer | null {
    return this.branch[2] ?? null;
  }

  /** From the manufacturer down to the chosen entry. It is empty until every entry on the way is loaded. */
  private get branch(): readonly Trainer[] {
    const branch: Trainer[] = [];
    for (let entry = this.trainer; entry && !branch.includes(entry); entry = entry.parent) branch.unshift(entry);
    return branch[0]?.parentId ? [] : branch;
  }
}
