/*
 * Steps in which a simulated rider changes the profile, the settings, a favourite or a survey
 * answer. A step gives hand.choose the name of a field, the value it should end with, and the
 * action that stores it. The names are the keys under which look() reads the same values back, so
 * the two must stay alike. A step returns a text about what happened, or null if it found nothing
 * to act on.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource } from '@app/core/enumerations';
import type { DbMember } from '@app/data/tables/memberTables';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { SurveyViewModel } from '@app/domain/surveys/SurveyViewModel';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import type { TestDevice } from '../testDevice';
import type { Hand, Step } from './Hand';
import { rideName, WORKOUTS } from './look';
import { anyRide } from './rides';

/**
 * Takes a function, so that time stamps among the changes are taken when the device makes the
 * change and not when the step is prepared.
 */
const changeMember = (hand: Hand, field: string, value: unknown, changes: () => Partial<DbMember>) =>
  hand.choose(field, value, ({ members }) => members.updateWithCompositePromises(changes()).save);

/** Taps a switch, and sometimes once more before the first change is stored. */
async function tap(
  hand: Hand,
  field: string,
  set: (app: TestDevice, isOn: boolean) => Promise<unknown>,
): Promise<string> {
  const wasOn = hand.shown.get(field) === 'true';
  // A switch that was off gives [true] or [true, false]. The last tap is the expected value, so
  // after two taps the switch should be back where it began.
  const taps = hand.chance.pick([[!wasOn], [!wasOn, wasOn]]);
  const result = await hand.choose(field, taps.at(-1), (app) => Promise.all(taps.map((isOn) => set(app, isOn))));
  return taps.length > 1 ? `${result}, tapped twice` : result;
}

async function openSurvey({ container }: TestDevice, ride: WorkoutRecord): Promise<SurveyViewModel> {
  const survey = container.build(SurveyViewModel);
  await survey.init(ride);
  return survey;
}

const single: Readonly<Record<string, Step>> = {
  'sets the FTP': (hand) => {
    // The number rises from 1 to 40 over a simulation, so a value left from an earlier step can be
    // told apart: step 7 sets 157.
    const ftp = 150 + hand.number;
    const ftpSource = FitnessThresholdSource.ManualProfile;
    return changeMember(hand, 'FTP', ftp, () => ({ ftp, ftpUpdated: utcNow(), ftpSource }));
  },
  'sets the weight': (hand) => {
    const weightKg = 50 + hand.number / 10;
    return changeMember(hand, 'weight', weightKg, () => ({ weightKg, weightUpdated: utcNow() }));
  },
  'changes the units': (hand) =>
    tap(hand, 'isMetric', ({ members }, isMetric) => members.updateWithCompositePromises({ isMetric }).save),
  'changes the name': (hand) => {
    const firstName = `Name ${hand.number}`;
    return changeMember(hand, 'firstName', firstName, () => ({ firstName }));
  },
  'changes a setting': (hand) => {
    const value = `Word ${hand.number}`;
    return hand.choose('own word for the gender', value, ({ settings }) =>
      settings.addOrUpdate(MemberSettingKey.GenderCustomText, value),
    );
  },
  'turns a setting on or off': (hand) =>
    tap(hand, 'pedals to extend', ({ settings }, isOn) =>
      settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, isOn),
    ),
  'changes a favourite': (hand) =>
    tap(hand, 'has a favourite', ({ container }, isFavorite) =>
      container.get(WorkoutFavoriteService).updateWorkoutFavorite(WORKOUTS[0]!, isFavorite),
    ),
  async 'answers a survey'(hand) {
    const ride = anyRide(hand);
    const survey = ride && (await hand.device.use((app) => openSurvey(app, ride)));
    // An option with children only groups others, so it is no answer. The list is also empty if
    // the survey could not be opened.
    const options = survey?.listedOptions.filter((option) => !survey.hasChildren(option)) ?? [];
    if (!ride || !survey || options.length === 0) return null;
    const answer = hand.chance.pick(options);
    return hand.choose(`${rideName(ride.id)}: survey`, answer.id, () => {
      survey.press(answer);
      return survey.saveSurveySelection();
    });
  },
};

export const choices: Readonly<Record<string, Step>> = {
  ...single,
  /** Whatever is chosen on another device before this one connects again is the later choice. */
  async 'chooses everything without a network'(hand) {
    hand.device.setConnected(false);
    const results: (string | null)[] = [];
    // hand.shown stays as it was before the first choice. That is enough, as no two of these steps
    // change the same field.
    for (const choose of Object.values(single)) results.push(await choose(hand));
    return results.filter(Boolean).join('; ');
  },
};
