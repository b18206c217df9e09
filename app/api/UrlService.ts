import { type StoredDay, dayIdOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { BASE_SUPPORT_URL, BASE_URL, GARMIN_CONNECT_URL, TRAINING_PEAKS_URL } from './configuration';
import type { RowId } from './SyncEndpoint';

export interface LinkOptions {
  /** False gives the bare address, without tracking parameters. */
  readonly addUtmParams?: boolean;
}

export interface EducationalLink {
  readonly description: string;
  readonly linkText: string;
  readonly url: string;
}

/** Builds the address of every external web page that the application links to. */
export abstract class UrlService {
  readonly BASE_URL: string = BASE_URL;
  readonly BASE_SUPPORT_URL: string = BASE_SUPPORT_URL;
  abstract readonly isMobile: boolean;
  /** The operating system, as the tracking parameters name it. */
  abstract readonly utmMedium: string;

  addUtmParams(url: string, content: string, campaign?: string): string {
    const parameters = [
      ['utm_source', 'Mobile App'],
      ['utm_medium', this.utmMedium],
      ['utm_content', content],
      ...(campaign ? [['utm_campaign', campaign]] : []),
    ];
    const query = parameters.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join('&');
    return `${url}${url.includes('?') ? '&' : '?'}${query}`;
  }

  // The maker's website.

  accountInfoUrl(): string {
    return this.website('/profile/account-information', 'Account Information');
  }

  deleteAccountUrl(): string {
    return this.website('/app/delete-account', 'Delete Account');
  }

  blogUrl(): string {
    return this.website('/blog/', 'Blog');
  }

  blogSleepRecoveryUrl(): string {
    return this.website('/blog/recovery-between-workouts/', 'How sleep effects training');
  }

  calendarUrl(id: number): string {
    return this.website(`/career/${id}/calendar`, 'Calendar');
  }

  calendarAppUrl(id: number): string {
    return this.website(`/app/calendar/${id}`, 'Calendar');
  }

  calendarAppWithDateUrl(id: number, day: StoredDay): string {
    return this.website(`/app/calendar/${id}?currentWeek=${dayIdOf(day)}`, 'Calendar');
  }

  careerUrl(id: number): string {
    return this.website(`/career/${id}`, 'career');
  }

  disclaimerUrl({ addUtmParams = true }: LinkOptions = {}): string {
    return this.website('/disclaimer', addUtmParams ? 'Disclaimer' : null);
  }

  downloadUrl(guid: string): string {
    return this.website(`/downloadfit?guid=${encodeURIComponent(guid)}`, 'FIT Download');
  }

  forgotUsernameUrl(): string {
    return this.website('/forgot-username', 'Forgot Username');
  }

  legalUrl(): string {
    return this.website('/legal', 'Legal Terms & Policies');
  }

  licensesUrl(): string {
    return this.website('/licenses', 'Licenses');
  }

  plansUrl(id: number): string {
    return this.website(`/career/${id}/plans`, 'Plan History');
  }

  podcastUrl(): string {
    return this.website('/podcast', 'Podcast');
  }

  privacyPolicyUrl({ addUtmParams = true }: LinkOptions = {}): string {
    return this.website('/privacy-policy', addUtmParams ? 'Privacy Policy' : null);
  }

  profileUrl(): string {
    return this.website('/profile/rider-information', 'Profile');
  }

  rampTestVideoUrl(): string {
    return this.website('/redirect/ramp-test-video', 'Ramp Test instructional video');
  }

  resetPasswordUrl(): string {
    return this.website('/reset-password', 'Forgot Password');
  }

  rideSyncUrl(): string {
    return this.website('/profile/sync', 'Activity Sync');
  }

  signupUrl(): string {
    return this.website('/sign-up', 'Sign Up');
  }

  teamsUrl(): string {
    return this.website('/teams/browse', 'Teams');
  }

  termsAndConditionsUrl({ addUtmParams = true }: LinkOptions = {}): string {
    return this.website('/terms-and-conditions', addUtmParams ? 'Terms and Conditions' : null);
  }

  basicAuthOnboarding(): string {
    return this.website('/app/auth/basic?returnUrl=/onboarding', null);
  }

  usbExtensionUrl(): string {
    return this.website('/usb-extension', 'USB Extension');
  }

  websiteUrl(): string {
    return this.website('', 'Website');
  }

  workoutRecordUrl(rideId: RowId): string {
    return this.website(`/share?id=${encodeURIComponent(rideId)}`, 'Career Ride');
  }

  workoutUrl(workoutId: number): string {
    return this.website(`/app/cycling/workouts/${workoutId}`, 'Workout');
  }

  kestrelBlogUrl(): string {
    return this.website('/blog/kestrel-detection/', null);
  }

  ftpHistory(): string {
    return this.website('/profile/edit/power-weight-history', 'FTP History');
  }

  releaseNotes(): string {
    const isIOS = this.utmMedium === 'iOS';
    const path = isIOS ? '/ios-release-notes' : '/android-release-notes';
    return this.website(path, isIOS ? 'Release Notes iOS' : 'Release Notes Android', 'release-notes');
  }

  // The help centre.

  antDeviceHelpUrl(): string {
    return this.support('/hc/en-us/articles/ANT-Connectivity', 'Ant+ Device Help');
  }

  antHelpUrl(): string {
    return this.support('/hc/en-us/articles/ANT-Help', 'Ant+ Help');
  }

  bluetoothHelpUrl(): string {
    return this.support('/hc/en-us/articles/Bluetooth-Smart-Connectivity', 'Bluetooth Help');
  }

  calibrationUrl(): string {
    return this.support('/hc/en-us/articles/Performing-a-Calibration', 'Performing a Calibration');
  }

  fitnessAssessmentsUrl(): string {
    return this.support('/hc/en-us/articles/Fitness-Assessments', 'Fitness Assessments');
  }

  deviceHelpUrl(): string {
    return this.support('/hc/en-us/articles/Connecting-Devices-and-Sensors', 'Device Help');
  }

  customWorkoutArticleUrl(): string {
    return this.support('/hc/en-us/articles/Creating-a-Custom-Workout', 'Custom Workouts');
  }

  nameServerPeerErrorArticle(): string {
    return this.support('/hc/en-us/articles/NameServer-Peer-Error-when-Joining-a-Group-Workout', 'Group Workouts');
  }

  wattlinkSupportUrl(): string {
    return this.support('/hc/en-us/articles/Wattlink-Using-Power-Meters-with-Zeduvuraic-Trainers', 'Wattlink Help');
  }

  pushingOutsideWorkoutToWahoo({ addUtmParams = true }: LinkOptions = {}): string {
    return this.support(
      '/hc/en-us/articles/Pushing-an-Outside-Workout-to-Wahoo',
      addUtmParams ? 'Pushing Outside Workouts To Wahoo' : null,
    );
  }

  rampTestSupportUrl(): string {
    return this.support('/hc/en-us/articles/Ramp-Test-FAQ', 'Ramp Test FAQ');
  }

  daylampUrl(): string {
    return this.support('/hc/en-us/articles/Daylamp', 'Daylamp');
  }

  requestUrl(): string {
    return this.support('/hc/en-us/requests/new', 'Submit a Request');
  }

  supportUrl(): string {
    return this.support('', 'Support');
  }

  swimDrillsRPETableUrl(): string {
    return this.support('/hc/en-us/articles/Swim-Drills-and-RPE-Table', 'Swim Drills and RPE Table');
  }

  groupWorkoutSupportUrl(): string {
    return this.support('/hc/en-us/articles/Group-Workouts-Support', 'Group Workouts Support');
  }

  rideSyncSupportUrl(): string {
    return this.support('/hc/en-us/sections/Ride-Sync', 'Activity Sync Support');
  }

  trainerModesUrl(): string {
    return this.support('/hc/en-us/articles/Zeduvuraic-Trainers-Explained', 'Trainer Modes');
  }

  blueprintUrl(): string {
    return this.support('/hc/en-us/articles/Blueprint-Overview', 'About Blueprint');
  }

  customPlansUrl(): string {
    return this.support('/hc/en-us/articles/Custom-Plans', 'Help with Custom Plans');
  }

  trainingFaqUrl(): string {
    return this.support('/hc/en-us/categories/Training-Questions', 'Training Plans FAQs');
  }

  videoHelpUrl(): string {
    return this.support('/hc/en-us/articles/Using-Videos-with-Velantor', 'Video Help');
  }

  kestrelUrl(): string {
    return this.support('/hc/en-us/articles/How-to-Use-Kestrel-Detection', null);
  }

  stillNeedHelpUrl(): string {
    return this.support('/hc/en-us/articles/Post-Workout-Surveys', null);
  }

  redDayAlertLearnMore(): string {
    return this.support('/hc/en-us/articles/Daylamp', null);
  }

  // Other services.

  garminConnectUrl(): string {
    return GARMIN_CONNECT_URL;
  }

  trainingPeaksUrl(): string {
    return TRAINING_PEAKS_URL;
  }

  /** What a rider may read after a workout that went badly, by the reason given. */
  get educationalContent() {
    const campaign = 'survey-education';
    return {
      time: {
        description: tStr(
          'It happens. Remember that something is better than nothing, and give yourself credit for showing up today.',
        ),
        linkText: tStr('How to Maximize Your Training Time'),
        url: this.website('/blog/training-time/', 'Time', campaign),
      },
      intensity: {
        description: tStr(
          'You can’t push your limits if you don’t find them. You can learn a lot from an effort like this.',
        ),
        linkText: tStr('What to do When Your Workout Is Too Intense'),
        url: this.website('/blog/intensity/', 'Intensity', campaign),
      },
      trainingFatigue: {
        description: tStr('Prioritizing recovery can be challenging, but the benefits are massive.'),
        linkText: tStr('How to Maximize Your Recovery'),
        url: this.website('/blog/recovery/', 'Fatigue', campaign),
      },
      nutrition: {
        description: tStr('Good fueling and hydration habits help your body perform, recover, and adapt.'),
        linkText: tStr('How to Fuel Your Workouts'),
        url: this.website('/blog/nutrition/', 'Nutrition', campaign),
      },
      sleep: {
        description: tStr('Improving your sleep is one of the best ways to increase your performance.'),
        linkText: tStr('How to Improve Your Sleep Quality'),
        url: this.website('/blog/sleep/', 'Sleep', campaign),
      },
      stressMotivation: {
        description: tStr('Managing life stress can help your training and benefit other facets of your life.'),
        linkText: tStr('How to Manage Stress While Training'),
        url: this.website('/blog/stress/', 'Stress', campaign),
      },
      sick: {
        description: tStr('Take some time, and get well soon. The training will be here when you are ready.'),
        linkText: tStr('How does Tidewise Adjust for Time Off?'),
        url: this.website('/blog/time-off/', 'Sick', campaign),
      },
      injured: {
        description: tStr('Take the time you need to heal. The training will be here when you are ready.'),
        linkText: tStr('How does Tidewise adjust my time off?'),
        url: this.website('/blog/time-off/', 'Injured', campaign),
      },
      deviceIssue: {
        description: tStr(
          'Having problems with a device? Our team can help you figure out what’s going on to get back up and running.',
        ),
        linkText: tStr('Contact our Support Team'),
        url: this.support('/', 'Support', campaign),
      },
      other: {
        description: tStr('Find answers to your questions and get training tips on our blog.'),
        linkText: tStr('Check out the Velantor Blog'),
        url: this.website('/blog/', 'Other', campaign),
      },
    } satisfies Record<string, EducationalLink>;
  }

  private website(path: string, content: string | null, campaign?: string): string {
    return this.link(this.BASE_URL + path, content, campaign);
  }

  private support(path: string, content: string | null, campaign?: string): string {
    return this.link(this.BASE_SUPPORT_URL + path, content, campaign);
  }

  private link(url: string, content: string | null, campaign?: string): string {
    return content === null ? url : this.addUtmParams(url, content, campaign);
  }
}
