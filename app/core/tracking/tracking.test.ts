/*
 * Checks the three trackers against a real message bus, so that what they publish or log can be
 * read back as messages. The setup collects tracked actions and log writes in one list, in order
 * of arrival. Most tests read that list straight after publishing, so they rely on the bus calling
 * its subscribers before publish returns. Dependencies are passed to the constructors, which
 * leaves the container out of it.
 */
import type { DeviceInfo } from '@platform/device-info/DeviceInfo';
import { observable, runInAction } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { Locale, TrainerMode, WattlinkMode } from '../enumerations';
import { LoggerFactory } from '../logging/LoggerFactory';
import { LoggingToMessageBus } from '../logging/LoggingToMessageBus';
import { loggerTo } from '../logging/TaggedLogger';
import type { Message } from '../messages/Message';
import { MessageBus } from '../messages/MessageBus';
import { MessageTypes } from '../messages/MessageTypes';
import { trackedAction } from '../messages/trackedAction';
import type { ISignedInMember } from '../session/ISignedInMember';
import type { SystemInfoProvider } from '../system/SystemInfoProvider';
import { ActionTracker } from './ActionTracker';
import { ClientDeviceInfoTracking } from './ClientDeviceInfoTracking';
import { ClientSettingsTracking, type ITrainerInUse } from './ClientSettingsTracking';

const systemInfo = {
  osVersion: '33',
  appVersion: '7.1.0',
  systemLocale: Locale.German,
  deviceIdiom: 'Phone',
} as SystemInfoProvider;

/**
 * Both are renewed before each test, so no subscription or message carries over into the next.
 */
let bus: MessageBus;
let heard: Message[];
const trackedActions = () =>
  heard.filter((message) => message.type === MessageTypes.TrackedAction).map(({ value }) => value);

beforeEach(() => {
  vi.spyOn(console, 'debug').mockReturnValue();
  bus = new MessageBus();
  heard = [];
  // Listening starts before any tracker is made, so a tracked action enters the list ahead of the
  // log line it causes.
  for (const type of [MessageTypes.TrackedAction, MessageTypes.WriteLog])
    bus.subscribe(type, (message) => heard.push(message));
});

describe('a tracked action in the log', () => {
  // The tag keeps out lines from other loggers, such as the tracker's own failure reports.
  const lines = () =>
    heard
      .filter((message) => message.type === MessageTypes.WriteLog)
      .filter(({ tag }) => tag === 'TrackedAction')
      .map(({ message }) => message);

  it('carries member, versions, ride and value', () => {
    const member = { current: { id: 42, locale: null, tzdbIdentifier: null } };
    const tracker = new ActionTracker(bus, systemInfo, member, new LoggerFactory(new LoggingToMessageBus(bus)));
    // Published before init, so it must not appear among the expected lines.
    void bus.publish(trackedAction('TooEarly'));
    tracker.init();
    // The repeated call is deliberate: without the guard in init, the lines below would come out
    // double.
    tracker.init();

    void bus.publish(trackedAction('AppWake'));
    void bus.publish({ type: MessageTypes.PreviewRideIsLoaded, workoutRecordId: 'a-guid', workoutId: 1 });
    void bus.publish(trackedAction('LanguageChanged', 'de'));
    // Takes the ride away again, which is why the last expected line has an empty sixth field.
    void bus.publish({ type: MessageTypes.PreviewRideIsLoaded, workoutRecordId: null, workoutId: null });
    void bus.publish(trackedAction('KickrDIRCONPaired', { a: 1, b: 2 }));

    expect(lines()).toEqual([
      'AppWake,42,33,7.1.0,Mobile,,',
      'LanguageChanged,42,33,7.1.0,Mobile,a-guid,"de"',
      'KickrDIRCONPaired,42,33,7.1.0,Mobile,,{"a":1,"b":2}',
    ]);
  });

  it('that cannot be written fails nobody', async () => {
    const tracker = new ActionTracker(
      bus,
      systemInfo,
      { current: null },
      new LoggerFactory(new LoggingToMessageBus(bus)),
    );
    tracker.init();
    const ring: Record<string, unknown> = {};
    // An object that contains itself makes JSON.stringify throw.
    ring.self = ring;
    await bus.publish(trackedAction('Ring', ring));
    // The failure report must be the last message, and publishing above must not have rejected.
    expect(heard.at(-1)).toMatchObject({
      tag: 'ActionTracker',
      message: expect.stringContaining('Failed to log tracking action Ring'),
    });
  });
});

describe('what the application runs on', () => {
  const device = {
    manufacturer: 'Google',
    // A getter, so that the error comes up when the model is read and not when the device is
    // built.
    get model(): string {
      throw new Error('no model');
    },
    // Held upright and with fractions, to show both the rounding and the larger side coming first.
    screenSize: () => ({ width: 799.6, height: 1279.5 }),
  } as DeviceInfo;

  it('is recorded after a sign-in and with each loaded ride, without the fact that fails', () => {
    // Must be observable, or the reaction in the tracker would not notice the sign-in.
    const member = observable({ current: null as ISignedInMember['current'] });
    const log = vi.fn();
    new ClientDeviceInfoTracking(bus, systemInfo, member, loggerTo(log), device).init();
    // Neither construction nor init records anything while nobody is signed in.
    expect(trackedActions()).toEqual([]);

    runInAction(() => (member.current = { id: 42, locale: null, tzdbIdentifier: null }));
    const facts = [
      { action: 'ClientDeviceLanguage', value: 'de' },
      { action: 'ClientDeviceScreenDimensions', value: '1280x800' },
      { action: 'ClientDeviceIdiom', value: 'Phone' },
      { action: 'ClientDeviceManufacturer', value: 'Google' },
    ];
    expect(trackedActions()).toEqual(facts);
    // Five facts are read and four arrive. The one call is for the model that threw.
    expect(log).toHaveBeenCalledOnce();

    // A new member object with the same id. The reaction compares ids, 42 with 42, and stays
    // quiet.
    runInAction(() => (member.current = { id: 42, locale: Locale.Dutch, tzdbIdentifier: null }));
    void bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId: null, workoutId: null, workoutName: null });
    // Still the four from the sign-in, as the ride above has no workout record.
    expect(trackedActions()).toHaveLength(4);
    void bus.publish({
      type: MessageTypes.RideIsLoaded,
      workoutRecordId: 'a-guid',
      workoutId: 1,
      workoutName: 'Hill Reps',
    });
    // The loaded ride repeats the whole set in the same order, again without the model.
    expect(trackedActions()).toEqual([...facts, ...facts]);
  });
});

describe('the trainer of a started ride', () => {
  const mode = { action: 'ClientSettingTrainerMode', value: 'Erg' };
  const wattlink = { action: 'ClientSettingsWattlink', value: 'Disable' };

  // The second row has power matching set and still expects nothing, because the rider's intent to
  // connect is checked first. In the third row the setting is absent, so the mode goes out alone.
  it.each([
    ['none', null, []],
    ['one that the rider left', { stateShowsUserIntentToConnect: false, wattlink: WattlinkMode.Auto }, []],
    ['one without power matching', { stateShowsUserIntentToConnect: true }, [mode]],
    [
      'one with power matching off',
      { stateShowsUserIntentToConnect: true, wattlink: WattlinkMode.Disable },
      [mode, wattlink],
    ],
  ] satisfies [string, ITrainerInUse['lastActiveTrainer'], unknown[]][])('%s', (_, lastActiveTrainer, expected) => {
    // The configuration is the same in all rows, so the differences come from the trainer alone.
    const trainerInUse = { lastActiveTrainer, getUserConfiguration: () => ({ trainerMode: TrainerMode.Erg }) };
    const log = vi.fn();
    new ClientSettingsTracking(bus, trainerInUse, loggerTo(log)).init();
    void bus.publish({ type: MessageTypes.RideStarted, workoutRecordId: 'a-guid' });
    expect(trackedActions()).toEqual(expected);
    // Rules out that an empty result comes from an error that was caught and logged.
    expect(log).not.toHaveBeenCalled();
  });
});
