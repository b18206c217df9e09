/*
 * Plays short scripts of buttons and sensor readings against PlayPause, one step per second, and
 * compares what pedalling proposes in each second. Fake timers drive both the clock handed to
 * PlayPause and its timers, so the durations in the rules are exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PlayPauseReason } from '../messages';
import { NO_READINGS } from '../PlayerDeviceState';
import { PlayPause } from './PlayPause';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Each step lasts a second, and is a button or a reading of cadence/watts. Gives what pedalling proposed in each. */
function proposalsFor(steps: string, isEnabled = true): string {
  const playPause = new PlayPause(() => Date.now());
  playPause.onMemberP2pSetting(isEnabled);
  let proposed = '-';
  playPause.wantsToPlayPause$.subscribe((proposal) => {
    if (proposal.reason === PlayPauseReason.Pedaling) proposed = proposal.playPause ? 'play' : 'pause';
  });
  const answers = steps.split(' ').map((step) => {
    proposed = '-';
    // An empty part means no reading and becomes null, while '0' is a non-empty string and stays
    // the number 0. So '/20' is power without cadence, and '/' is a complete dropout.
    const [cadence = null, instantaneousPower = null] = step.split('/').map((value) => (value ? Number(value) : null));
    if (step === 'PLAY') playPause.onManualPlay();
    else if (step === 'PAUSE') playPause.onManualPause();
    else playPause.onDeviceState({ ...NO_READINGS, cadence, instantaneousPower });
    // Time moves after the input, so a proposal that a timer makes within this second still
    // belongs to this step.
    vi.advanceTimersByTime(1000);
    return proposed;
  });
  return answers.join(' ');
}

// In the second row the 19 W reading starts the count anew. Power is back at 20 W from the fourth
// step; the seventh comes exactly three seconds later, which is not enough, and the eighth starts
// the ride.
test.each([
  ['a cadence of 50 starts, and a stop pauses', '49/19 50/0 0/0', '- play pause'],
  ['power alone has to last more than three seconds', '/20 /20 /19 /20 /20 /20 /20 /20', '- - - - - - - play'],
  ['after the pause button the rider has to stop once', '90/200 PAUSE 90/200 0/0 90/200', 'play - - pause play'],
  ['after the play button the rider has time to clip in', 'PLAY 0/0 0/0 30/10 0/0', '- - - - pause'],
  ['a short dropout is forgiven, and one of two seconds is not', '90/200 / 90/200 / /', 'play - play - pause'],
  [
    'a coasting wheel keeps no ride going',
    '90/200 0/200 0/200 0/190 0/180 0/170 30/90 60/90',
    'play - - pause pause pause - play',
  ],
  ['a trainer that always says 0 rpm is ridden by power', '0/200 0/200 0/200 0/200 0/200 0/0', '- - - - play pause'],
  ['so is one whose cadence fails', '90/200 0/200 0/200 0/200 PLAY 0/200 0/200', 'play - - pause - - -'],
])('%s', (_, steps, expected) => expect(proposalsFor(steps)).toBe(expected));

test('the pedals propose nothing when the member has switched that off', () => {
  expect(proposalsFor('90/200 0/0 / / /', false)).toBe('- - - - -');
});
