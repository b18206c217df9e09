/*
 * Checks the agent string, the choice of language and the workout name of
 * `MobileSystemInfoProvider`. Each case builds the provider by hand with a fresh bus and a fake
 * device, so neither the container nor the browser takes part. The fake keeps the provider's
 * listener, which lets a test change the languages as a user would.
 */
import { Locale } from '@app/core/enumerations';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { ProductInformation } from '@app/core/system/ProductInformation';
import type { DeviceInfo } from '@platform/device-info/DeviceInfo';
import { describe, expect, it, test } from 'vitest';
import { MobileSystemInfoProvider } from './MobileSystemInfoProvider';

const PRODUCT: ProductInformation = {
  channel: 'Production',
  version: '5.2.0.17',
  gitCommitHash: '0123456789',
  googleMapsStaticKey: '',
  raygunApiKey: '',
  universalAnalyticsKey: '',
  frameworkVersion: '0.22.0',
};

/**
 * `facts` is spread last, so a case can override single properties of the Android phone described
 * here.
 */
function makeDevice(tags: string[], facts: Partial<DeviceInfo> = {}) {
  let languageChanged = () => {};
  const device: DeviceInfo = {
    osName: 'android',
    manufacturer: 'Google',
    model: 'Pixel 8',
    name: "Rider's phone",
    systemVersion: '14',
    apiLevel: 34,
    deviceType: 'Handset',
    // Reads `tags` at each call, so a later change is seen. The code is the part before the first
    // hyphen: 'zh-Hans-CN' gives 'zh'.
    locales: () => tags.map((languageTag) => ({ languageTag, languageCode: languageTag.split('-')[0]! })),
    onLocalesChanged: (listener) => {
      languageChanged = listener;
      return () => {};
    },
    timeZone: () => 'Europe/Berlin',
    screenSize: () => ({ width: 390, height: 844 }),
    ...facts,
  };
  const changeLanguages = (...changed: string[]) => {
    // The list has to change before the listener runs, because the provider reads `locales()`
    // inside it.
    tags = changed;
    languageChanged();
  };
  return { device, changeLanguages };
}

describe('the agent string', () => {
  // The rows cover the version suffix outside production, the 'Debugger' device name of a debug
  // build, and iOS, which reports its system version and own name where Android gives API level,
  // manufacturer and model.
  it.each([
    ['Production', {}, '5.2.0.17 34 (Google Pixel 8; en-US) android Release'],
    ['Beta', {}, '5.2.0.17-Beta 34 (Google Pixel 8; en-US) android Release'],
    ['Development', {}, '5.2.0.17-Development 34 (Debugger; en-US) android Debug'],
    [
      'Production',
      { osName: 'ios', systemVersion: '17.1' } as const,
      "5.2.0.17 17.1 (Rider's phone; en-US) ios Release",
    ],
  ])('of a %s build with %o', (channel, facts, expected) => {
    const { device } = makeDevice(['en-US'], facts);
    const isDebug = channel === 'Development';
    const info = new MobileSystemInfoProvider(isDebug, new MessageBus(), { ...PRODUCT, channel }, device);
    expect(info.agentString).toBe(expected);
  });

  it('stays as it was first sent when the language changes', () => {
    const { device, changeLanguages } = makeDevice(['en-US']);
    const info = new MobileSystemInfoProvider(false, new MessageBus(), PRODUCT, device);
    // This first read fills the cache; without it, the string would be built after the change and
    // contain the German locale.
    const sent = info.agentString;
    changeLanguages('de-DE');
    expect(info.systemLocale).toBe(Locale.German);
    expect(info.agentString).toBe(sent);
  });
});

// 'es-ES' and 'pt-BR' match by language code despite another region. 'zh-Hans-CN' matches neither
// by code nor as a whole tag, so English stays. With several entries the first match wins, as in
// 'sv-SE', 'de-DE', where Swedish is passed over.
test.each([
  [['es-ES'], 'es-419'],
  [['pt-BR'], 'pt-PT'],
  [['zh-Hans-CN'], 'en-US'],
  [['zh-CN'], 'zh-CN'],
  [['zh-CN', 'en-US'], 'zh-CN'],
  [['sv-SE', 'de-DE'], 'de'],
  [['de-AT', 'zh-TW'], 'de'],
  [['sv-SE'], 'en-US'],
])('a device set to %o speaks %s', (tags, expected) => {
  const info = new MobileSystemInfoProvider(false, new MessageBus(), PRODUCT, makeDevice(tags).device);
  expect(info.systemLocale).toBe(expected);
});

test('names the workout of the loaded ride until it is unloaded', () => {
  const bus = new MessageBus();
  const info = new MobileSystemInfoProvider(false, bus, PRODUCT, makeDevice(['en-US']).device);
  // The publication is not awaited, so the next line also requires that the bus reaches its
  // subscriber synchronously.
  void bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId: 'a', workoutId: 1, workoutName: 'Hill Reps' });
  expect(info.workoutInProgress).toBe('Hill Reps');
  // Unloading is announced by the same message type, with null in place of the ride's values.
  void bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId: null, workoutId: null, workoutName: null });
  expect(info.workoutInProgress).toBeNull();
});
