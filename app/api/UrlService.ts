/*
 * Turns the path of a page into a full address on the main or the support site, usually with
 * tracking parameters. The link methods call website() or support(), which prepend the base
 * address and hand over to link(). That returns the address bare when the content is null, and
 * otherwise lets addUtmParams() append the query, with the medium that the subclass supplies. Most
 * links are arrow functions held in fields, so they can be passed on as callbacks without losing
 * their instance. The Garmin and TrainingPeaks addresses come straight from the configuration.
 */
import { type StoredDay, dayIdOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { BASE_SUPPORT_URL, BASE_URL, GARMIN_CONNECT_URL, TRAINING_PEAKS_URL } from './configuration';
import type { RowId } from './SyncEndpoint';

/**
 * Taken by a few links only. Leaving out the whole object or just the flag means that the
 * parameters are added.
 */
export interface LinkOptions {
  /** False gives the bare address, without tracking parameters. */
  readonly addUtmParams?: boolean;
}

/**
 * The url is complete; passing it through addUtmParams again would repeat the parameters.
 */
export interface EducationalLink {
  readonly description: string;
  readonly linkText: string;
  readonly url: string;
}

/** Builds the address of every external web page that the application links to. */
export abstract class UrlService {
  readonly BASE_URL: string = BASE_URL;
  readonly BASE_SUPPORT_URL: string = BASE_SUPPORT_URL;
  /**
   * A subclass sets its members after the fields of this class are initialised, as
   * MobileUrlService does with utmMedium. A field here may therefore use them inside a function
   * that runs later, but not in its own initial value.
   */
  abstract readonly isMobile: boolean;
  /** The operating system, as the tracking parameters name it. */
  abstract readonly utmMedium: string;

  /**
   * Content and campaign are expected as plain text, since they are encoded here; encoding them
   * beforehand would do it twice. The url is taken as it is, so values in its own query must
   * already be encoded. A missing or empty campaign leaves utm_campaign out.
   */
  addUtmParams(url: string, content: string, campaign?: string): string {
    const parameters = [
      ['utm_source', 'Mobile App'],
      ['utm_medium', this.utmMedium],
      ['utm_content', content],
      ...(campaign ? [['utm_campaign', campaign]] : []),
    ];
    // The order of the array is the order in the address, and the tests compare whole strings. A
    // space becomes %20, as in Mobile%20App.
    const query = parameters.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join('&');
    // An address with a query of its own, as '/downloadfit?guid=1', is continued with '&'. It must
    // not contain a '#', because the parameters would then land in the fragment.
    return `${url}${url.includes('?') ? '&' : '?'}${query}`;
  }

  // The maker's website.

  readonly accountInfoUrl = () => this.website('/profile/account-information', 'Account Information');
  readonly deleteAccountUrl = () => this.website('/app/delete-account', 'Delete Account');
  readonly blogUrl = () => this.website('/blog/', 'Blog');
  readonly blogSleepRecoveryUrl = () => this.website('/blog/recovery-between-workouts/', 'How sleep effects training');
  readonly calendarUrl = (id: number) => this.website(`/career/${id}/calendar`, 'Calendar');
  /**
   * Shares its content with calendarUrl, so utm_content does not tell the two pages apart.
   */
  readonly calendarAppUrl = (id: number) => this.website(`/app/calendar/${id}`, 'Calendar');
  /**
   * The day is written as 2025-03-03, which needs no encoding. It forms the page's own query, so
   * the tracking parameters follow it with '&'.
   */
  readonly calendarAppWithDateUrl = (id: number, day: StoredDay) =>
    this.website(`/app/calendar/${id}?currentWeek=${dayIdOf(day)}`, 'Calendar');
  readonly careerUrl = (id: number) => this.website(`/career/${id}`, 'career');
  /**
   * Two defaults work here: '{}' allows a call without arguments, and true applies when the flag
   * is missing. False turns the content into null, which link() takes as a wish for the bare
   * address.
   */
  readonly disclaimerUrl = ({ addUtmParams = true }: LinkOptions = {}) =>
    this.website('/disclaimer', addUtmParams ? 'Disclaimer' : null);
  /**
   * Encoded because the text is free: 'a&b' becomes a%26b, where a raw '&' would end the guid and
   * start another parameter.
   */
  readonly downloadUrl = (guid: string) =>
    this.website(`/downloadfit?guid=${encodeURIComponent(guid)}`, 'FIT Download');
  readonly forgotUsernameUrl = () => this.website('/forgot-username', 'Forgot Username');
  readonly legalUrl = () => this.website('/legal', 'Legal Terms & Policies');
  readonly licensesUrl = () => this.website('/licenses', 'Licenses');
  readonly plansUrl = (id: number) => this.website(`/career/${id}/plans`, 'Plan History');
  readonly podcastUrl = () => this.website('/podcast', 'Podcast');
  readonly privacyPolicyUrl = ({ addUtmParams = true }: LinkOptions = {}) =>
    this.website('/privacy-policy', addUtmParams ? 'Privacy Policy' : null);
  readonly profileUrl = () => this.website('/profile/rider-information', 'Profile');
  readonly rampTestVideoUrl = () => this.website('/redirect/ramp-test-video', 'Ramp Test instructional video');
  readonly resetPasswordUrl = () => this.website('/reset-password', 'Forgot Password');
  readonly rideSyncUrl = () => this.website('/profile/sync', 'Activity Sync');
  readonly signupUrl = () => this.website('/sign-up', 'Sign Up');
  readonly teamsUrl = () => this.website('/teams/browse', 'Teams');
  readonly termsAndConditionsUrl = ({ addUtmParams = true }: LinkOptions = {}) =>
    this.website('/terms-and-conditions', addUtmParams ? 'Terms and Conditions' : null);
  /**
   * The null content leaves returnUrl as the only parameter of this address.
   */
  readonly basicAuthOnboarding = () => this.website('/app/auth/basic?returnUrl=/onboarding', null);
  readonly usbExtensionUrl = () => this.website('/usb-extension', 'USB Extension');
  /**
   * The empty path adds no slash, so the query directly follows the base address.
   */
  readonly websiteUrl = () => this.website('', 'Website');
  /**
   * A RowId may be a string, so it is encoded, unlike the numeric ids in the other paths.
   */
  readonly workoutRecordUrl = (rideId: RowId) => this.website(`/share?id=${encodeURIComponent(rideId)}`, 'Career Ride');
  readonly workoutUrl = (workoutId: number) => this.website(`/app/cycling/workouts/${workoutId}`, 'Workout');
  readonly kestrelBlogUrl = () => this.website('/blog/kestrel-detection/', null);
  readonly ftpHistory = () => this.website('/profile/edit/power-weight-history', 'FTP History');

  /**
   * The choice hangs on the exact text 'iOS', which MobileUrlService takes from its table;
   * changing that entry would change the page as well. Each other medium, 'Unknown' included,
   * leads to the Android notes. Being an ordinary method, this one must be called on its instance.
   */
  releaseNotes(): string {
    const isIOS = this.utmMedium === 'iOS';
    const path = isIOS ? '/ios-release-notes' : '/android-release-notes';
    return this.website(path, isIOS ? 'Release Notes iOS' : 'Release Notes Android', 'release-notes');
  }

  // The help centre.

  readonly antDeviceHelpUrl = () => this.support('/hc/en-us/articles/ANT-Connectivity', 'Ant+ Device Help');
  /**
   * The plus sign is sent as %2B, giving Ant%2B%20Help, because a raw plus in a query is commonly
   * read as a space.
   */
  readonly antHelpUrl = () => this.support('/hc/en-us/articles/ANT-Help', 'Ant+ Help');
  readonly bluetoothHelpUrl = () => this.support('/hc/en-us/articles/Bluetooth-Smart-Connectivity', 'Bluetooth Help');
  readonly calibrationUrl = () =>
    this.support('/hc/en-us/articles/Performing-a-Calibration', 'Performing a Calibration');
  readonly fitnessAssessmentsUrl = () => this.support('/hc/en-us/articles/Fitness-Assessments', 'Fitness Assessments');
  readonly deviceHelpUrl = () => this.support('/hc/en-us/articles/Connecting-Devices-and-Sensors', 'Device Help');
  readonly customWorkoutArticleUrl = () =>
    this.support('/hc/en-us/articles/Creating-a-Custom-Workout', 'Custom Workouts');
  readonly nameServerPeerErrorArticle = () =>
    this.support('/hc/en-us/articles/NameServer-Peer-Error-when-Joining-a-Group-Workout', 'Group Workouts');
  readonly wattlinkSupportUrl = () =>
    this.support('/hc/en-us/articles/Wattlink-Using-Power-Meters-with-Zeduvuraic-Trainers', 'Wattlink Help');
  readonly pushingOutsideWorkoutToWahoo = ({ addUtmParams = true }: LinkOptions = {}) =>
    this.support(
      '/hc/en-us/articles/Pushing-an-Outside-Workout-to-Wahoo',
      addUtmParams ? 'Pushing Outside Workouts To Wahoo' : null,
    );
  readonly rampTestSupportUrl = () => this.support('/hc/en-us/articles/Ramp-Test-FAQ', 'Ramp Test FAQ');
  readonly daylampUrl = () => this.support('/hc/en-us/articles/Daylamp', 'Daylamp');
  readonly requestUrl = () => this.support('/hc/en-us/requests/new', 'Submit a Request');
  /**
   * Gives the base address and the query with no slash between them, whereas deviceIssue below
   * passes '/' and gets one.
   */
  readonly supportUrl = () => this.support('', 'Support');
  readonly swimDrillsRPETableUrl = () =>
    this.support('/hc/en-us/articles/Swim-Drills-and-RPE-Table', 'Swim Drills and RPE Table');
  readonly groupWorkoutSupportUrl = () =>
    this.support('/hc/en-us/articles/Group-Workouts-Support', 'Group Workouts Support');
  readonly rideSyncSupportUrl = () => this.support('/hc/en-us/sections/Ride-Sync', 'Activity Sync Support');
  readonly trainerModesUrl = () => this.support('/hc/en-us/articles/Zeduvuraic-Trainers-Explained', 'Trainer Modes');
  readonly blueprintUrl = () => this.support('/hc/en-us/articles/Blueprint-Overview', 'About Blueprint');
  readonly customPlansUrl = () => this.support('/hc/en-us/articles/Custom-Plans', 'Help with Custom Plans');
  readonly trainingFaqUrl = () => this.support('/hc/en-us/categories/Training-Questions', 'Training Plans FAQs');
  readonly videoHelpUrl = () => this.support('/hc/en-us/articles/Using-Videos-with-Velantor', 'Video Help');
  readonly kestrelUrl = () => this.support('/hc/en-us/articles/How-to-Use-Kestrel-Detection', null);
  readonly stillNeedHelpUrl = () => this.support('/hc/en-us/articles/Post-Workout-Surveys', null);
  /**
   * Leads to the same article as daylampUrl, but without tracking.
   */
  readonly redDayAlertLearnMore = () => this.support('/hc/en-us/articles/Daylamp', null);

  // Other services.

  readonly garminConnectUrl = () => GARMIN_CONNECT_URL;
  readonly trainingPeaksUrl = () => TRAINING_PEAKS_URL;

  /** What a rider may read after a workout that went badly, by the reason given. */
  get educationalContent() {
    // The getter builds all entries anew at each access, so tStr and utmMedium are consulted at
    // that moment, and two reads give different objects. The campaign is common to all entries;
    // the content tells the reasons apart, even where the page is the same, as for 'Sick' and
    // 'Injured'.
    const campaign = 'survey-education';
    // The satisfies check at the end holds each entry to EducationalLink and still keeps the exact
    // keys, so a misspelt reason fails to compile where it is used.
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

  /**
   * The path is joined on without a separator, so it must be empty or begin with a slash.
   */
  private website(path: string, content: string | null, campaign?: string): string {
    return this.link(this.BASE_URL + path, content, campaign);
  }

  /**
   * Follows the same rules as website(), on the other base address.
   */
  private support(path: string, content: string | null, campaign?: string): string {
    return this.link(this.BASE_SUPPORT_URL + path, content, campaign);
  }

  /**
   * Only null switches tracking off; an empty text would still be sent, as an empty utm_content.
   * With null a campaign is dropped too.
   */
  private link(url: string, content: string | null, campaign?: string): string {
    return content === null ? url : this.addUtmParams(url, content, campaign);
  }
}
