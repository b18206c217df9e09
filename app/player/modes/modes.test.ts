/*
 * Runs whole rides in the solo and the group mode and checks what they send and how they react to
 * what comes in. In the solo tests a ScriptedRealtime takes the place of the messaging service and
 * keeps the connections, joins and events for the expectations. In the group tests a RecordingLink
 * collects the events that the ride raises, while `master` feeds in the status of the leading
 * rider. Time moves when a test calls `pass` or `rideTo`, so the order of readings, status
 * messages and time steps decides the outcome.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { RealtimeType } from '@app/core/system/platformTokens';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { setReadings } from '@testing/rides';
import { ScriptedRealtime } from '@testing/ScriptedRealtime';
import { configure, runInAction } from 'mobx';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { UIPlayerStageType } from '../messages';
import { NO_READINGS } from '../PlayerDeviceState';
import type { RideArgs } from '../rideArguments';
import { EventCode, type GroupEvent, type PlayerStatus, toRiderData } from './group/groupEvents';
import { GroupNetworkManagerStub } from './group/GroupNetworkManager';

vi.setConfig({ testTimeout: 60_000 });
// MobX then warns about observable state that is changed outside an action, which is why the test
// with the child wraps its change in `runInAction`.
configure({ enforceActions: 'always' });

const { mount, service } = ridersForFile();

describe('a solo ride', () => {
  const ROOM = { appId: 'app', appVersion: '1', region: 'eu', room: 'everybody', timeToLive: 9000, interestGroup: 3 };

  // Opens a ride with the given streaming setting and takes it to tick 2. The setting has to be
  // stored and the messaging service bound before the ride opens, because the choice between a
  // streamed and a silent ride is made once, when the mode is created.
  async function open(value: unknown, realtime = new ScriptedRealtime()) {
    service().data.table('Setting').set('soloDataStreaming', { id: 'soloDataStreaming', value });
    const device = await mount({ configure: (container) => void container.rebind(RealtimeType).toConstant(realtime) });
    // The flag alone is switched, because a returning network would also start a synchronisation.
    const setOnline = (isOnline: boolean) => {
      device.online.setConnectionAvailable(true);
      device.online.setIsOnline(isOnline);
      return pass(0);
    };
    // Going online has to come before `openRide`: SoloModeBehaviorFactory asks for no setting
    // while the device is offline, and the ride would not be streamed.
    await setOnline(true);
    const opened = await openRide(device);
    setReadings(device, { instantaneousPower: 200, cadence: 90 });
    await opened.rideTo(2);
    return { ...opened, device, realtime, setOnline };
  }

  test('is not streamed while the web service names no room', async () => {
    // A null setting does not pass `namesARoom`, so the ride gets the SoloNetworkManager that does
    // nothing and no connection is opened.
    expect((await open(null)).realtime.connections).toBe(0);
  });

  test('opens although the web service never answers', async () => {
    const device = await mount();
    service().faults.set('v1/settings', { hangs: true });
    onTestFinished(() => service().faults.clear());
    device.online.setConnectionAvailable(true);
    device.online.setIsOnline(true);
    // The promise is kept and not awaited yet, because it cannot settle before the clock has moved
    // on by the 3000 ms after which the request for the setting is aborted. The abort ends up in
    // the log, and the ride opens without streaming.
    const opening = openRide(device);
    await pass(3);
    expect((await opening).ride.workoutName).toBe('Test Piece');
    expect(device.logs.join()).toContain('The streaming setting could not be fetched.');
  });

  test('is streamed into the room that the web service names, until it is closed', async () => {
    const { ride, realtime } = await open(ROOM);
    expect(realtime.actor).toMatchObject({ name: 'robin', memberId: 1001, ftp: 200, workoutName: 'Test Piece' });
    expect(realtime.joins).toMatchObject([{ name: 'everybody', rejoin: false, suspendedPlayerLiveTime: 9000 }]);
    // `h` and `s` are null because no heart rate or speed was set. `actorNr` is not part of what
    // the network manager passes on; the client's `send` adds it to each payload.
    expect(realtime.events.slice(-2)).toEqual([
      { code: 99, interestGroup: 3, payload: { c: 90, h: null, iP: 200, s: null, sP: 200, actorNr: 7 } },
      { code: 100, interestGroup: 3, payload: { t: 2, actorNr: 7 } },
    ]);
    ride.dispose();
    expect(realtime.isJoinedToRoom).toBe(false);
  });

  test('takes its place in the room again when the internet returns, at most once in 2.5 seconds', async () => {
    const { realtime, setOnline } = await open(ROOM);
    // An error of a kind other than 'other' makes the client disconnect. It does not come back by
    // itself, since a new connection is asked for when the device goes from offline to online, so
    // five seconds later it is still out of the room.
    realtime.listener!.onError({ code: 1003, kind: 'timeout' }, 'Timed out');
    await pass(5);
    expect(realtime.isJoinedToRoom).toBe(false);

    // Three returns fall into one window of 2.5 seconds. The first reconnects at once and makes
    // connection 2; the other two are merged into a single request at the end of the window, which
    // makes connection 3. The join is first tried as a new one and repeated with `rejoin` because
    // the room still holds the rider's place.
    for (const isOnline of [false, true, false, true, false, true]) await setOnline(isOnline);
    expect([realtime.connections, realtime.isJoinedToRoom, realtime.joins.at(-1)?.rejoin]).toEqual([2, true, true]);
    await pass(10);
    expect([realtime.connections, realtime.isJoinedToRoom]).toEqual([3, true]);
  });

  test('goes on when the room refuses it', async () => {
    const { device, ride, realtime } = await open(ROOM, Object.assign(new ScriptedRealtime(), { refusal: 42 }));
    // The refusal rejects the client's `start`, and SoloModeBehavior logs that without stopping
    // the ride. The event list stays empty because `send` drops events while the client is not in
    // the room.
    expect([ride.stage, realtime.events]).toEqual(['Running', []]);
    expect(device.logs.join()).toContain('PhotonError: Refused');
  });
});

describe('a group ride', () => {
  // Keeps the events in place of sending them, and calls `onSent` at once so that whatever waits
  // for the sending can go on.
  class RecordingLink extends GroupNetworkManagerStub {
    readonly sent: GroupEvent[] = [];

    protected override raise(event: GroupEvent, onSent?: () => void): void {
      this.sent.push(event);
      onSent?.();
    }
  }

  async function join(args?: Partial<RideArgs>) {
    const link = new RecordingLink();
    const device = await mount({
      configure: (container) => void container.rebind(GroupNetworkManagerStub).toConstant(link),
    });
    const opened = await openRide(device, args);
    opened.ride.setMode('group');
    link.init();
    // Every call starts from the idle status again, so fields do not carry over from the call
    // before: leaving out `hasCountdownCompletedOnce` sends false, even if the last status said
    // true.
    const master = (status: Partial<PlayerStatus>) => {
      const idle = {
        isCountingDown: false,
        countdownSeconds: 6,
        hasCountdownCompletedOnce: false,
        stage: null,
        nextTick: 0,
      };
      link.onRemoteMasterEvent({ code: EventCode.Status, value: { ...idle, ...status } });
    };
    const sent = (wanted: EventCode) => link.sent.filter(({ code }) => code === wanted).map(({ value }) => value);
    return { ...opened, device, master, sent };
  }

  test("follows the master's countdown, position and stage, and not the rider", async () => {
    const { device, ride, master, rideTo } = await join();
    setReadings(device, { instantaneousPower: 200, cadence: 90 });
    ride.play(true);
    ride.requestSeek(50);
    // Neither the play button nor the seek to 50 has had an effect, because the master has not
    // given a position yet.
    expect([ride.isInPausableState, ride.tickToDisplay]).toEqual([false, null]);

    master({ isCountingDown: true, countdownSeconds: 3 });
    expect(ride.text?.text).toBe('3');
    master({ stage: UIPlayerStageType.Running, nextTick: 120, hasCountdownCompletedOnce: true });
    await rideTo(122);
    ride.pause();
    // The rider's own pause changes nothing, and the first recorded tick is 120, the position the
    // master named, not 0.
    expect([ride.stage, ride.recordedTicks[0]?.ticks]).toEqual(['Running', 120]);
    master({ stage: UIPlayerStageType.Paused, nextTick: 123, hasCountdownCompletedOnce: true });
    expect(ride.stage).toBe('Paused');
    ride.debugSeekToEnd();
    expect([ride.isGroupWorkout, ride.reportedNextTick]).toEqual([true, 239]);
  });

  test('is closed to a child', async () => {
    const { ride, device } = await join();
    expect(ride.member.canDoGroupWorkout).toBe(true);
    const today = utcNow();
    // A birth date of today makes the member a newborn, whatever day the test runs on.
    runInAction(() => Object.assign(device.members.current!, { dobAssertion: today, dateOfBirth: today }));
    expect(ride.member.canDoGroupWorkout).toBe(false);
  });

  test('can be joined without a connection to other riders, and has nobody else in it', async () => {
    const link = new GroupNetworkManagerStub();
    expect(await link.joinGroupWorkout()).toEqual({ successful: true });
    expect(link.checkSocketSuccess()).toBe(true);
    expect(link).toMatchObject({ isReady: false, riders: 0, currentWorkoutId: null, showAdminData: false });
  });

  test('sends only what the rider shares, and stops when the rider leaves', async () => {
    const { device, ride, prompts, master, rideTo, sent } = await join();
    setReadings(device, { instantaneousPower: 187, cadence: 90, heartRate: 150 });
    // Starting one tick early lets the ride cross into the interval that begins at tick 60, so
    // that its summary is sent as well.
    master({ stage: UIPlayerStageType.Running, nextTick: 59 });
    await rideTo(60);
    // `toStrictEqual` also fails on keys that are undefined. It shows that cadence 90 and heart
    // rate 150, though measured, are left out entirely and not sent as empty values.
    expect(sent(EventCode.Data).at(-1)).toStrictEqual({ p: { t: 'w', v: 187 }, sP: 187 });
    expect(sent(EventCode.Tick).at(-1)).toMatchObject({ t: 60, tLP: 50, tLW: 100, tRP: 100, tRW: 200 });
    expect(sent(EventCode.IntervalSummary).at(-1)).toMatchObject({ sT: 60, eT: 180, aP: 187, i: true });
    expect(sent(EventCode.Status).at(-1)).toMatchObject({ stage: 'Running', nextTick: 61 });
    expect(sent(EventCode.Status).at(-1)).not.toHaveProperty('liveFtp');

    ride.ending.onEndWorkoutClick({ navigateAway: vi.fn() });
    // The click by itself just asks; the ride keeps running until the prompt is answered.
    expect([ride.stage, prompts.title]).toEqual(['Running', 'Leave Workout']);
    prompts.press('Save & Close');
    // Counted right after leaving, so that any reading sent during the next five seconds would
    // show up as a difference.
    const readings = sent(EventCode.Data).length;
    await pass(5);
    expect([sent(EventCode.RiderRequestedLeaveWorkout).length, sent(EventCode.Data).length]).toEqual([1, readings]);
  });

  test('turns a rider who is late for a ramp test into a spectator', async () => {
    const { ride, prompts, master } = await join({ workoutId: RAMP_TEST_ID });
    master({ stage: UIPlayerStageType.Running, nextTick: 15 });
    // The step back to tick 0 must not turn the spectator into a rider again: being late is
    // decided by the first status, at tick 15.
    master({ stage: UIPlayerStageType.Running, nextTick: 0 });
    expect([ride.isSpectating, ride.stage, prompts.title]).toEqual([true, null, 'Test in Progress']);
  });

  test.each([
    [187, 200, 93.5],
    [200, 300, 66.66],
    [200, 0, null],
  ])('shows %i W at an FTP of %i as %s percent', (smoothedPower, ftp, v) => {
    // Cadence is shared but has no reading, so `c` is there as null, while the unshared heart rate
    // has no key.
    const settings = { ftp, powerInPercentFtp: true, shareCadence: true, shareHeartRate: false, shareLiveFtp: false };
    expect(toRiderData({ ...NO_READINGS, smoothedPower }, settings)).toStrictEqual({
      c: null,
      p: { t: '%', v },
      sP: smoothedPower,
    });
  });
});
