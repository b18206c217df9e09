import { FitnessThresholdSource } from '@app/core/enumerations';
import type { MemberModel } from '../accounts/MemberModel';
import type { HashedPassword } from '../accounts/password';

interface SampleRider {
  /** The description of the rider that the service prints when it starts. */
  readonly about: string;
  readonly password: string;
  /** Hashing is slow on purpose, and each start of the service would wait for it. */
  readonly hashed: HashedPassword;
  readonly member: MemberModel;
  /** By key. */
  readonly settings?: Readonly<Record<string, unknown>>;
}

const SIGNED_UP = '2025-03-14T08:30:00.000Z';
export const LOCAL_ZONE = new Intl.DateTimeFormat().resolvedOptions().timeZone;

const DEFAULTS = {
  Updated: SIGNED_UP,
  AvatarUrl: '',
  FtpUpdated: SIGNED_UP,
  IsCadenceTriggeringPermitted: true,
  IsMetric: true,
  IsOnboardingComplete: true,
  IsPrivate: false,
  IsSoundMuted: false,
  IsWorkoutTextSoundMuted: false,
  IsWorkoutTextHidden: false,
  WorkoutTextSize: 1,
  PowerSmoothingPeriod: 3,
  TrainingTypeId: 1,
  TrainerId: 0,
  WeightUpdated: SIGNED_UP,
  WheelCircumference: 2105,
  DobAssertion: SIGNED_UP,
  LastAppContact: '2026-12-20T18:02:00.000Z',
  SignupDate: SIGNED_UP,
  Locale: 'en-US',
  ConnectedProviders: [],
  HasCompletedRampTest: true,
  HasPlannedTraining: false,
  FtpSource: FitnessThresholdSource.ManualProfile,
  ChangeTimes: {},
} satisfies Partial<MemberModel>;

const NEWCOMER = {
  ...DEFAULTS,
  // A guess, until the rider's first test.
  Ftp: 200,
  FtpSource: FitnessThresholdSource.SystemOnboarding,
  HasCompletedRampTest: false,
  WeightKg: 75,
  GenderId: null,
  DateOfBirth: null,
  DobAssertion: null,
  LastAppContact: null,
  // The first form stores the language and the time zone of the browser.
  Locale: null,
  TimeZoneInfo: LOCAL_ZONE,
  TzdbIdentifier: LOCAL_ZONE,
  IsOnboardingComplete: false,
  Roles: ['A11yFeatures', 'AppAllActivityTypes', 'InAppOnboardingFlow', 'MotivationSurvey'],
} satisfies Partial<MemberModel>;

/** These riders exist only on this machine. The service prints how to sign in when it starts. */
export const sampleRiders: readonly SampleRider[] = [
  {
    about: 'A rider with sixteen weeks of training',
    password: 'up-the-long-hill',
    hashed: {
      salt: 'NjaKuAI9o4pCkuer+IPSUA==',
      hash: 'bH4WJ7S698mcnm3NdkRYFiNHn/szhgYbHUZvHbJQJYY=',
    },
    settings: { hasInternalActivity: true },
    member: {
      ...DEFAULTS,
      Id: 1001,
      Username: 'robin',
      Email: 'robin@velantor.example',
      FirstName: 'Robin',
      LastName: 'Alder',
      Ftp: 245,
      WeightKg: 71.5,
      GenderId: 1,
      DateOfBirth: '1990-06-21T00:00:00.000Z',
      TimeZoneInfo: 'Europe/Berlin',
      TzdbIdentifier: 'Europe/Berlin',
      Roles: ['A11yFeatures', 'AppAllActivityTypes', 'BPOpenRide', 'MotivationSurvey', 'SimulatedDevices'],
    },
  },
  {
    about: 'An administrator',
    password: 'down-the-far-side',
    hashed: {
      salt: 'YtfnTdSpICfUdyejig6WJg==',
      hash: 'tI+Su5oZP72ef3ySgKNY2jVlYrZg+qXzCgOPSjeiYh0=',
    },
    settings: { hasInternalActivity: true, ShowOnboardingNotification: true },
    member: {
      ...DEFAULTS,
      Id: 1002,
      Username: 'noor',
      Email: 'noor@velantor.example',
      FirstName: 'Noor',
      LastName: 'Hale',
      Ftp: 198,
      WeightKg: 63,
      GenderId: 1,
      DateOfBirth: '1984-02-09T00:00:00.000Z',
      TimeZoneInfo: 'America/Denver',
      TzdbIdentifier: 'America/Denver',
      IsMetric: false,
      ConnectedProviders: ['Strava', 'Dropbox'],
      // Only a rider without open rides can edit a plan block by block in the wizard.
      Roles: ['Admin', 'AppAllActivityTypes', 'MCT', 'RidegradesV2', 'RidegradesV2EarlyAccess'],
    },
  },
  {
    about: 'A new rider, for your own training',
    password: 'into-the-headwind',
    hashed: {
      salt: '07FvLyq5IaIB8cSMFf7Urg==',
      hash: 'rcNiUi4mECAY0C++Xum0sKl8YD7nrVL98wlA73Biv/Q=',
    },
    member: {
      ...NEWCOMER,
      Id: 1003,
      Username: 'sam',
      Email: 'sam@velantor.example',
      FirstName: 'Sam',
      LastName: 'Rivers',
    },
  },
  {
    about: 'A new rider with test devices, to try it all without a bicycle',
    password: 'round-the-next-bend',
    hashed: {
      salt: 'XORweQNCOjrLCHg++Gwk9Q==',
      hash: 'I68OASfb69Vq7V1DcvlcZARiPX+8ezNzv8MFmJ7Z6zY=',
    },
    member: {
      ...NEWCOMER,
      Id: 1004,
      Username: 'kit',
      Email: 'kit@velantor.example',
      FirstName: 'Kit',
      LastName: 'Marsh',
      // The role also brings a button that invents a whole ride, which has no place in anybody's own training.
      Roles: [...NEWCOMER.Roles, 'SimulatedDevices'],
    },
  },
];

/** Anybody can read them here, so they open no account on a service that other machines can reach. */
export const PUBLISHED_PASSWORDS = sampleRiders.map(({ password }) => password);
