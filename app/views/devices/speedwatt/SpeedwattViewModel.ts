/*
 * Holds the form behind the Speedwatt settings and stores the result as one trainer id on the
 * member. Trainers form a tree in a flat list linked by `parentId`: manufacturers, then models,
 * then resistances. `init` must load that list before the saved id can be turned back into the
 * three choices. A choice at one level clears the levels below it, and the option lists, validity
 * and dirty state are derived from what is left.
 */
import { inject } from '@app/core/container/inject';
import { DeviceDiscoveryModel } from '@app/devices/discovery/DeviceDiscoveryModel';
import { type Trainer, TrainerService } from '@app/domain/devices/TrainerService';
import { MemberService } from '@app/domain/member/MemberService';
import { makeAutoObservable } from 'mobx';
import type { Option } from '../choices';
import { DeviceFailures } from '../DeviceFailures';

const NOTICE_TIME = 3000;

/** The rider's choice of the trainer whose curve turns speed into power. An id of 0 means none. Observable. */
export class SpeedwattViewModel {
  isSpeedwattEnabled = false;
  manufacturer = 0;
  model = 0;
  resistance = 0;
  formWasRecentlySaved = false;

  private noticeTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly trainers = inject(TrainerService),
    private readonly members = inject(MemberService),
    private readonly discovery = inject(DeviceDiscoveryModel),
    private readonly failures = inject(DeviceFailures),
  ) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  async init(): Promise<void> {
    await this.trainers.load();
    this.showSavedChoice();
  }

  dispose(): void {
    // Stops the timer, which would otherwise still change the model afterwards.
    clearTimeout(this.noticeTimer);
  }

  get hasSpeedDeviceConnected(): boolean {
    return this.discovery.hasSpeedDeviceConnected;
  }

  get manufacturers(): Option<number>[] {
    return this.optionsBelow(0, byName);
  }

  get models(): Option<number>[] {
    return this.manufacturer ? this.optionsBelow(this.manufacturer, byName) : [];
  }

  get resistances(): Option<number>[] {
    return this.model ? this.optionsBelow(this.model, (a, b) => a.sortOrder - b.sortOrder) : [];
  }

  get isValid(): boolean {
    // With model 12 chosen and resistances below it, the form is invalid until one is picked; a
    // model with none is enough.
    return !this.isSpeedwattEnabled || this.resistance !== 0 || (this.model !== 0 && this.resistances.length === 0);
  }

  get isDirty(): boolean {
    return this.chosenId !== this.savedId;
  }

  /** Switching off is saved at once. Switching on waits for a choice and for Save. */
  setIsSpeedwattEnabled(isOn: boolean): void {
    this.isSpeedwattEnabled = isOn;
    // Clears all three ids before the save below, so that switching off stores 0.
    this.setManufacturer(0);
    this.setFormSaveSuccess(false);
    if (!isOn) void this.save();
  }

  setManufacturer(id: number): void {
    this.manufacturer = id;
    this.setModel(0);
  }

  setModel(id: number): void {
    this.model = id;
    this.resistance = 0;
  }

  setResistance(id: number): void {
    this.resistance = id;
  }

  /** The choice works as soon as it is stored here, so nobody waits for the web service. */
  async save(): Promise<void> {
    if (!this.isValid) return;
    const storing = this.isDirty && this.members.updateWithCompositePromises({ trainerId: this.chosenId }).save;
    // No change means no request, yet the notice can still show. A failed store ends here without
    // it.
    if (storing && !(await this.failures.watch(storing))) return;
    this.setFormSaveSuccess(this.isSpeedwattEnabled);
  }

  private get chosenId(): number {
    return this.resistance || this.model;
  }

  private get savedId(): number {
    return this.members.member?.trainerId ?? 0;
  }

  private showSavedChoice(): void {
    const branch: number[] = [];
    const parentOf = (id: number) => this.trainers.entityList.find((entry) => entry.id === id)?.parentId ?? 0;
    // Climbs from the saved id to its root: 25 under 12 under 3 gives [3, 12, 25]. The `includes`
    // check ends the loop if parents form a circle.
    for (let id = this.savedId; id && !branch.includes(id); id = parentOf(id)) branch.unshift(id);
    this.isSpeedwattEnabled = branch.length > 0;
    [this.manufacturer = 0, this.model = 0, this.resistance = 0] = branch;
  }

  private setFormSaveSuccess(isShown: boolean): void {
    this.formWasRecentlySaved = isShown;
    // An older timer would hide a newer notice too early.
    clearTimeout(this.noticeTimer);
    if (isShown) this.noticeTimer = setTimeout(() => this.setFormSaveSuccess(false), NOTICE_TIME);
  }

  private optionsBelow(parentId: number, order: (a: Trainer, b: Trainer) => number): Option<number>[] {
    // `filter` returns a new array, so `sort` leaves the service's list in its own order.
    return this.trainers.entityList
      .filter((entry) => entry.name && (entry.parentId ?? 0) === parentId)
      .sort(order)
      .map(({ id, name }) => ({ value: id, label: name }));
  }
}

function byName(a: Trainer, b: Trainer): number {
  return a.name.localeCompare(b.name);
}
