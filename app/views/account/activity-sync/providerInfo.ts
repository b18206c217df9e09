/*
 * Supplies the texts that explain, for a connectable service, what is exchanged with it and in
 * which direction. A builder function per service returns a `SyncContent`, and `describe` joins
 * that builder to the service's token type, its name and an English sentence. The results sit in
 * `providerInfo`, which is filled once at import. The builders are stored there uncalled, so
 * `tStr` runs when a caller invokes `content()` and not while the module loads.
 */
import { IntegrationTokenType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';

/**
 * One block of the explanation, for one direction of the exchange. Code that needs the direction
 * has to read `kind`, because the titles are display text and may say "Pulling" where nothing is
 * pulled.
 */
export interface SyncSectionTexts {
  readonly title: string;
  /**
   * The type ties it to no `kind`, but in the data below the sections without a `kind` have no
   * subtitle either.
   */
  readonly subtitle?: string;
  /** Absent where no data is exchanged. */
  readonly kind?: 'pull' | 'push';
  /**
   * Finished sentences in display order, independent of one another.
   */
  readonly items: readonly string[];
}

/**
 * Holds finished strings, not message ids. An object that is kept across a language change stays
 * in the old language, so call `content()` again instead of storing its result.
 */
export interface SyncContent {
  readonly heading: string;
  readonly introduction: string;
  /**
   * The builders below put the pull side first, even where nothing is pulled, and the push side
   * second.
   */
  readonly sections: readonly SyncSectionTexts[];
}

/**
 * Mixes two lifetimes: `name` and `description` are fixed at import, while `content` builds its
 * texts anew on each call.
 */
export interface ProviderInfo {
  readonly provider: IntegrationTokenType;
  /**
   * Not passed through `tStr`; `describe` also sets it twice into the description.
   */
  readonly name: string;
  /** In English, whatever the member's language. */
  readonly description: string;
  /**
   * A function and not a value: a ready object would freeze the texts in whatever language was
   * active when the module was loaded.
   */
  readonly content: () => SyncContent;
}

/**
 * Exchanges data both ways, so both sections carry a `kind`. The English sentence given to `tStr`
 * is itself the message id, so rewording one makes a new id that needs its own translations.
 */
const strava = (): SyncContent => ({
  heading: tStr('Connect to Strava'),
  introduction: tStr(
    'Import your Strava ride history, and allow your Velantor ride activity to be shared to your Strava profile.',
  ),
  sections: [
    {
      kind: 'pull',
      title: tStr('Pulling Information from Strava'),
      subtitle: tStr('Velantor will store and process this data'),
      items: [
        tStr('All public and private Strava rides will begin syncing to Velantor.'),
        tStr('Your Velantor account can be made private from your profile.'),
      ],
    },
    {
      kind: 'push',
      title: tStr('Pushing Information to Strava'),
      subtitle: tStr('Strava will store and process this data'),
      items: [
        tStr('In Strava, under Data Permissions, “Allow Access” to Health-Related Data.'),
        tStr('Completed Velantor workouts automatically sync to Strava.'),
      ],
    },
  ],
});

/**
 * Also goes both ways. The 30 days are only stated here, not enforced: by these texts a ride of 31
 * days ago has to be uploaded by hand, and a change of the real limit means editing two of the
 * items.
 */
const garmin = (): SyncContent => ({
  heading: tStr('Connect to Garmin'),
  introduction: tStr('Connect your Garmin and Velantor accounts to share your training data indoors and out.'),
  sections: [
    {
      kind: 'pull',
      title: tStr('Pulling Information from Garmin'),
      subtitle: tStr('Velantor will store and process this data'),
      items: [
        tStr('Complete a new ride through Garmin to sync your last 30 days of activity.'),
        tStr('Future Garmin activities automatically sync to Velantor.'),
        tStr('Garmin activities older than 30 days must be manually uploaded.'),
        tStr('Your Velantor account can be made private from your profile.'),
      ],
    },
    {
      kind: 'push',
      title: tStr('Pushing Information to Garmin'),
      subtitle: tStr('Garmin will store and process this data'),
      items: [
        tStr('Completed indoor workouts automatically sync to Garmin Connect.'),
        tStr('Future outside workouts automatically sync to Garmin Connect.'),
        tStr('Outside workouts include power targets and require a power meter.'),
      ],
    },
  ],
});

/**
 * Push only. The first section leaves out `kind` although its title speaks of pulling, since its
 * items say that nothing comes in.
 */
const trainingPeaks = (): SyncContent => ({
  heading: tStr('Connect to TrainingPeaks'),
  introduction: tStr('Allow your Velantor rides to automatically sync to your TrainingPeaks profile.'),
  sections: [
    {
      title: tStr('Pulling Information from TrainingPeaks'),
      items: [
        tStr('TrainingPeaks activities will not sync to Velantor.'),
        tStr('TrainingPeaks activities cannot be uploaded to Velantor.'),
      ],
    },
    {
      kind: 'push',
      title: tStr('Pushing Information to TrainingPeaks'),
      subtitle: tStr('TrainingPeaks will store and process this data'),
      items: [
        tStr('Completed Velantor workouts automatically sync to TrainingPeaks.'),
        tStr('Past workouts will not sync to TrainingPeaks.'),
      ],
    },
  ],
});

/**
 * Push only. The subtitle of the push section states a precondition, the authorization in the
 * companion app, where the other services tell who stores the data. So a subtitle can't be taken
 * for a storage notice.
 */
const wahoo = (): SyncContent => ({
  heading: tStr('Connect to Wahoo'),
  introduction: tStr('Allow Wahoo Fitness to pull Velantor outside workouts to your Wahoo devices.'),
  sections: [
    {
      title: tStr('No information will be pulled from Wahoo'),
      items: [
        tStr('Wahoo activities will not sync to Velantor.'),
        tStr('Wahoo activities cannot be uploaded to Velantor'),
      ],
    },
    {
      kind: 'push',
      title: tStr('Pushing Information to Wahoo'),
      subtitle: tStr('Velantor must be authorized in the Wahoo ELEMNT Companion App.'),
      items: [
        tStr('Open Wahoo ELEMNT Companion App to sync planned outside workouts.'),
        tStr('3 future days of planned outside workouts will sync with Wahoo.'),
        tStr('Outside workouts include power targets and require a power meter.'),
      ],
    },
  ],
});

/**
 * Push only, with the same shape as `trainingPeaks`: a first section without `kind`, then the push
 * section.
 */
const dropbox = (): SyncContent => ({
  heading: tStr('Connect to Dropbox'),
  introduction: tStr('Allow your Velantor ride data to automatically sync to your Dropbox account.'),
  sections: [
    {
      title: tStr('Pulling Information from Dropbox'),
      items: [tStr('No information from Dropbox will be shared with Velantor.')],
    },
    {
      kind: 'push',
      title: tStr('Pushing Information to Dropbox'),
      subtitle: tStr('Dropbox will store and process this data'),
      items: [
        tStr('Completed Velantor workouts automatically sync to Dropbox.'),
        tStr('Past workouts will not sync to Dropbox.'),
      ],
    },
  ],
});

/**
 * Runs at import for each entry of the list, so it must not depend on a loaded language. It passes
 * `content` on without calling it.
 */
function describe(provider: IntegrationTokenType, name: string, content: () => SyncContent): ProviderInfo {
  // A plain template and not `tStr`, which keeps it English. For "Strava" it gives "Import your
  // Strava history and allow your Velantor rides to be shared to your Strava profile."
  const description = `Import your ${name} history and allow your Velantor rides to be shared to your ${name} profile.`;
  return { provider, name, description, content };
}

/** The services that the screen lists, in its order. */
export const providerInfo: readonly ProviderInfo[] = [
  describe(IntegrationTokenType.Strava, 'Strava', strava),
  describe(IntegrationTokenType.Garmin, 'Garmin', garmin),
  describe(IntegrationTokenType.TrainingPeaks, 'Training Peaks', trainingPeaks),
  describe(IntegrationTokenType.Wahoo, 'Wahoo', wahoo),
  describe(IntegrationTokenType.Dropbox, 'Dropbox', dropbox),
];
