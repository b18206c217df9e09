/*
 * Checks that each way to complete a first step marks that task as done and leaves the others
 * alone. Each row pairs a task with a Deed, which changes an opened device. The deed comes after
 * the checklist was loaded, so the test also shows that the service takes in later changes.
 */
import { IntegrationTokenType } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import type { DbMember } from '@app/data/tables/memberTables';
import { RideSyncService } from '@app/domain/outside-services/RideSyncService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { MemberSettingKeyOf } from '@app/domain/settings/MemberSettings';
import { openDeviceAlone } from '@testing/storedRows';
import { runInAction } from 'mobx';
import { expect, it } from 'vitest';
import { GettingStartedService, type Task, TASKS } from './GettingStartedService';

/**
 * A deed gets the device as an argument, because the table of rows is built before a device is
 * open.
 */
type Deed = (device: Awaited<ReturnType<typeof openDeviceAlone>>) => unknown;

const ride =
  (workoutId: number): Deed =>
  ({ store }) =>
    store(workoutRecordTable, { id: `ride-${workoutId}`, memberId: 1, workoutId });
const setting =
  (key: MemberSettingKeyOf<boolean>): Deed =>
  ({ settings }) =>
    settings.addOrUpdate(key, true);
/**
 * Hands back `save` alone, so that is the part the test waits for.
 */
const memberField =
  (changes: Partial<DbMember>): Deed =>
  ({ members }) =>
    members.updateWithCompositePromises(changes, { sync: false }).save;
const plan: Deed = ({ store }) => store(plannedActivityTable, { id: 'planned', memberId: 1 });
/**
 * Leaves the member's own providers as they are, so that only the state of RideSyncService can
 * complete the task.
 */
const connect: Deed = ({ container }) => {
  const state = { connectedProviders: [IntegrationTokenType.Strava], mustAcceptGarminDisclaimer: false };
  runInAction(() => (container.get(RideSyncService).rideSyncState = state));
};

it.each<[Task, string, Deed]>([
  ['rampTest', 'a test ride', ride(RAMP_TEST_ID)],
  ['rampTest', 'its setting', setting(MemberSettingKey.HasCompletedRampTest)],
  ['rampTest', "the member's field", memberField({ hasCompletedRampTest: true })],
  ['trainingPlan', 'a planned activity', plan],
  ['trainingPlan', 'its setting', setting(MemberSettingKey.HasPlannedTraining)],
  ['trainingPlan', "the member's field", memberField({ hasPlannedTraining: true })],
  ['rideSync', "the member's providers", memberField({ connectedProviders: ['Strava'] })],
  ['rideSync', 'a connection that Activity Sync has just seen', connect],
])('counts %s, and no other task, as done by %s', async (task, _, deed) => {
  const device = await openDeviceAlone();
  // With this ride stored, the count of 3 below proves that a ride alone does not complete the
  // ramp test: its workout id decides.
  await ride(20572)(device);
  const checklist = device.container.get(GettingStartedService);
  await checklist.load();
  expect(checklist.tasksRemaining).toBe(3);
  await deed(device);
  // Polls, since a change may reach the checklist some time after the deed has returned.
  await expect.poll(() => TASKS.filter((each) => checklist.stateOf(each) === 'done')).toEqual([task]);
});
