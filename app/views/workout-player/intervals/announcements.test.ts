/*
 * Checks the interval announcements in two stages: first the wording for a given length, then the
 * moment at which each text is spoken. `follow` puts the announcer on an observable ride and
 * collects its output in `spoken`. The tests change that ride inside `runInAction`, which lets the
 * reaction run when the action ends, and move a fake clock to reach the delayed texts.
 */
import { PlayerStageType } from '@app/core/training/playerStage';
import type { PreviewInterval } from '@app/player/controller/previewIntervals';
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { announceIntervalChanges } from './announceIntervalChanges';
import { currentAndFutureIntervalAnnouncements } from './intervalTexts';

// The announcer delays speech with an rxjs timer, so the clock has to be faked before `follow`
// creates one.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Only the first length varies. The later intervals start where the one before ends, so they last
 * 300 and 3 seconds whatever is passed.
 */
const intervalsFrom = (length: number): PreviewInterval[] => [
  { name: 'Sprint', start: 0, end: length, ftpRange: [0.75, 0.75] },
  { name: 'Rest', start: length, end: length + 300, ftpRange: [0.5, 0.7] },
  { name: 'Cooldown', start: length + 300, end: length + 303, ftpRange: [0.4, 0.4] },
];

// 5, 10 and 20 are the last lengths of their forms, and 21 is the first to get the full one. With
// an FTP of 250, 0.75 gives 187.5, which is rounded to 188.
test.each([
  [5, ['current Sprint for 5 seconds']],
  [10, ['current Sprint for 10 seconds', 'next Rest for 300 seconds']],
  [20, ['current interval: Sprint for 20 seconds', 'next interval: Rest for 300 seconds']],
  [
    21,
    [
      'current interval: Sprint: 188 watts for 0 minutes 21 seconds',
      'next interval: Rest: from 125 watts to 175 watts for 5 minutes 0 seconds',
      'subsequent interval: Cooldown: 100 watts for 0 minutes 3 seconds',
    ],
  ],
])('what is said at the start of an interval of %i seconds', (length, expected) => {
  expect(currentAndFutureIntervalAnnouncements(intervalsFrom(length), 0, 250)).toEqual(expected);
});

const SPRINT = 'current Sprint for 5 seconds';
const COOLDOWN = 'current Cooldown for 3 seconds';

function follow(playerStage: PlayerStageType | null, tickToDisplay: number) {
  const ride = observable({
    playerStage,
    tickToDisplay,
    course: { basedOnFtp: 250 },
    ftpPrompt: { isShowingFtpPrompt: false },
    display: { previewIntervals: intervalsFrom(5), currentPreviewIntervalIndex: 0 },
  });
  const spoken: string[] = [];
  return { ride, spoken, stop: announceIntervalChanges(ride, (text) => spoken.push(text)) };
}

test('the start, a resume and a new interval are announced; a second, a pause and the end are not', () => {
  const { ride, spoken } = follow(null, 0);
  runInAction(() => (ride.playerStage = PlayerStageType.Running));
  // The reaction does not track the tick, so this change says nothing.
  runInAction(() => (ride.tickToDisplay = 3));
  runInAction(() => (ride.playerStage = PlayerStageType.Paused));
  expect(spoken).toEqual([SPRINT]);
  runInAction(() => (ride.playerStage = PlayerStageType.Running));
  runInAction(() => (ride.display.currentPreviewIntervalIndex = 2));
  // No interval has the index -1, so the text is empty and nothing is spoken.
  runInAction(() => (ride.display.currentPreviewIntervalIndex = -1));
  expect(spoken).toEqual([SPRINT, SPRINT, COOLDOWN]);
});

test('a ride that is under way is announced after five seconds, unless the screen reader is off by then', () => {
  // Tick 6 is the first one past the limit of 5, so the first text waits 5000 ms.
  const [kept, stopped] = [follow(PlayerStageType.Running, 6), follow(PlayerStageType.Running, 6)];
  vi.advanceTimersByTime(4999);
  expect(kept.spoken).toEqual([]);
  // Stopping also cancels the timer that is already running, one millisecond before it would
  // speak.
  stopped.stop();
  vi.advanceTimersByTime(1);
  expect([kept.spoken, stopped.spoken]).toEqual([[SPRINT], []]);
});

test('announcements leave room for the prompt with the new FTP', () => {
  const { ride, spoken } = follow(PlayerStageType.Running, 0);
  // Both changes belong to one action, so the reaction runs once, with the prompt and the new
  // interval together. Two actions would queue two texts.
  runInAction(() => {
    ride.ftpPrompt.isShowingFtpPrompt = true;
    ride.display.currentPreviewIntervalIndex = 2;
  });
  vi.advanceTimersByTime(2499);
  expect(spoken).toEqual([SPRINT]);
  vi.advanceTimersByTime(1);
  expect(spoken).toEqual([SPRINT, COOLDOWN]);
});
