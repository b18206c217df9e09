import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource } from '@app/core/enumerations';
import type { DbMember } from '@app/data/tables/memberTables';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import type { Hand, Step } from './Hand';
import { SETTINGS, WORKOUTS } from './look';

const changeMember = (hand: Hand, field: string, value: unknown, changes: () => Partial<DbMember>) =>
  hand.change({ [field]: String(value) }, ({ members }) => members.updateWithCompositePromises(changes()).save);

export const choices: Readonly<Record<string, Step>> = {
  'sets the FTP': (hand) => {
    const ftp = 150 + hand.number;
    const ftpSource = FitnessThresholdSource.ManualProfile;
    return changeMember(hand, 'FTP', ftp, () => ({ ftp, ftpUpdated: utcNow(), ftpSource }));
  },
  'sets the weight': (hand) => {
    const weightKg = 50 + hand.number / 10;
    return changeMember(hand, 'weight', weightKg, () => ({ weightKg, weightUpdated: utcNow() }));
  },
  'changes the units': (hand) => {
    const isMetric = hand.shown.get('isMetric') !== 'true';
    return changeMember(hand, 'isMetric', isMetric, () => ({ isMetric }));
  },
  'changes the name': (hand) => {
    const firstName = `Name ${hand.number}`;
    return changeMember(hand, 'firstName', firstName, () => ({ firstName }));
  },
  'changes a setting': (hand) => {
    const [name, key] = hand.chance.pick(Object.entries(SETTINGS));
    const value = `Choice ${hand.number}`;
    return hand.change({ [name]: value }, ({ settings }) => settings.addOrUpdate(key, value));
  },
  'changes a favourite': (hand) => {
    const id = hand.chance.pick(WORKOUTS);
    const value = hand.shown.get(`favourite ${id}`) !== 'true';
    return hand.change({ [`favourite ${id}`]: String(value) }, ({ container }) =>
      container.get(WorkoutFavoriteService).updateWorkoutFavorite(id, value),
    );
  },
};
