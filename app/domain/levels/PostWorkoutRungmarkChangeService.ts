import { inject } from '@app/core/container/inject';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import type { CyclingRungmarkSnapshot } from './CyclingRungmarkService';
import { ICyclingRungmarksHistoryServiceType, type RungmarkChange } from './CyclingRungmarksHistoryService';

export type ProjectedChanges = readonly [primary: RungmarkChange | null, secondary: readonly RungmarkChange[] | null];

const keyOf = (rideId: string) => `${MemberSettingKey.RungmarkProjectionsPrefix}${rideId}` as const;

/** What a ride did to the member's levels. Until the history arrives, the projection made after the ride is used. */
export class PostWorkoutRungmarkChangeService {
  static readonly singleton = true;

  constructor(
    private readonly history = inject(ICyclingRungmarksHistoryServiceType),
    private readonly settings = inject(IMemberSettingServiceType),
  ) {}

  async getPrimaryChange(rideId: string): Promise<RungmarkChange | null> {
    return (await this.history.getProgressionChange(rideId)) ?? this.projectionOf(rideId)?.[0] ?? null;
  }

  async getSecondaryChanges(rideId: string): Promise<readonly RungmarkChange[] | null> {
    // Once the history knows the ride, it is also right about the zones that did not change.
    if (await this.history.getProgressionChange(rideId)) return this.history.getSecondaryProgressionChanges(rideId);
    return this.projectionOf(rideId)?.[1] ?? null;
  }

  /** A projection never lowers a level; only the web service does. */
  async setProjectedProgressionChanges(
    rideId: string,
    [primary, secondary]: ProjectedChanges,
    initialLevels: readonly Pick<CyclingRungmarkSnapshot, 'id' | 'rungmark'>[],
  ): Promise<void> {
    const current = initialLevels.find(({ id }) => id === primary?.progressionId)?.rungmark ?? 0;
    const kept = primary?.toRungmark && primary.toRungmark < current ? { ...primary, toRungmark: current } : primary;
    await this.settings.addOrUpdate(keyOf(rideId), [kept, secondary], { sync: false });
  }

  private projectionOf(rideId: string): ProjectedChanges | null {
    return this.settings.value(keyOf(rideId));
  }
}
