import type { Usb } from '@platform/ant/usb';
import type { ApplePlatform } from '@platform/apple/ApplePlatform';
import type { LaunchLinks } from '@platform/launch-link/browserLaunchLinks';
import type { LocalNetwork } from '@platform/local-network/LocalNetwork';
import type { NetworkInfo } from '@platform/network/NetworkInfo';
import type { PushNotifications } from '@platform/push/PushNotifications';
import type { Realtime } from '@platform/realtime/Realtime';
import type { SecureStore } from '@platform/secure-store/SecureStore';
import type { Storage } from '@platform/storage/Storage';
import type { Timers } from '@platform/timers/Timers';
import { Token } from '../container/Token';

/** Whether this is a build for developers. */
export const isDebugSymbol = Token.for<boolean>('isDebug');

/** Null everywhere but in a build for iOS. */
export const ApplePlatformType = Token.for<ApplePlatform | null>('ApplePlatform');

export const LaunchLinksType = Token.for<LaunchLinks>('LaunchLinks');

export const LocalNetworkType = Token.for<LocalNetwork>('LocalNetwork');

export const NetworkInfoType = Token.for<NetworkInfo>('NetworkInfo');

/** Null where the device receives none, as in a browser. */
export const PushNotificationsType = Token.for<PushNotifications | null>('PushNotifications');

export const RealtimeType = Token.for<Realtime>('Realtime');

export const SecureStoreType = Token.for<SecureStore>('SecureStore');

export const StorageType = Token.for<Storage>('Storage');

/** Timers that are not throttled while the application is in the background. */
export const TimerFactoryType = Token.for<Timers>('TimerFactory');

/** Null in a browser without WebUSB. */
export const UsbType = Token.for<Usb | null>('Usb');

/** A monotonic clock in milliseconds: setting the wall clock does not affect it. */
export const GetNow = Token.for<() => number>('GetNow');
