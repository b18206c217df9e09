/*
 * Creates the sample accounts that do not exist yet and fills their tables. A new rider gets
 * settings first; then the first rider gets a whole season if history is wanted, and the others
 * only their present measurements. Levels are updated after that, once the training is stored.
 */
import type { Accounts } from '../accounts/Accounts';
import { updateLevels } from '../levels/updateLevels';
import { settingsOf } from '../settings/settings';
import type { Store } from '../store/Store';
import { recordMeasurements } from '../tables/recordMeasurements';
import { sampleRiders } from './sampleRiders';
import { noteSampleSeason } from './sampleSeason';
import { Season } from './Season';

/** An account that is there stays as it is. `zone` is where the first rider lives, instead of Berlin. */
export function addSampleRiders(data: Store, accounts: Accounts, withHistory: boolean, zone?: string): void {
  const [first, ...others] = sampleRiders;
  const home = zone ? { TimeZoneInfo: zone, TzdbIdentifier: zone } : {};
  const riders = [{ ...first!, member: { ...first!.member, ...home } }, ...others];
  const missing = riders.filter(({ member }) => !accounts.members.get(member.Id));
  for (const { member, hashed, settings = {} } of missing) {
    accounts.add(member, hashed, () => {
      const owner = { data, memberId: member.Id };
      for (const [id, value] of Object.entries(settings))
        settingsOf(owner).set(id, { id, value, updated: member.Updated });
      const hasHistory = withHistory && member.Id === first!.member.Id;
      if (hasHistory) new Season(owner, accounts, member).write();
      else recordMeasurements(owner, null, member);
      // Season has already updated the levels once for its plan; this call also serves the riders
      // without a history.
      updateLevels(owner);
      noteSampleSeason(owner, hasHistory);
    });
  }
}
