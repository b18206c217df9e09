/*
 * Checks the numbers and words behind the live figures: the power bar's colour and percentages,
 * the live FTP and the spoken durations. A helper builds the power bar's view model from plain
 * objects, so these cases need neither a player nor MobX.
 */
import { expect, test } from 'vitest';
import { LiveFtpViewModel } from './LiveFtpViewModel';
import { PowerBarViewModel } from './PowerBarViewModel';
import { toAccessibilityDuration } from './spokenDuration';

/**
 * By default the ride is ten seconds into an interval that averages 180 W, and an FTP of 200 makes
 * the scale 1000 W long.
 */
function powerBar(smoothedPower: number | null, rightWatts: number | null, { ftp = 200, tickToDisplay = 70 } = {}) {
  return new PowerBarViewModel({
    ftp,
    tickToDisplay,
    currentIntervalSummary: { startTick: 60, averagePower: 180, isCourseInterval: true },
    deviceState: { smoothedPower },
    display: { targetPowerSameAsRedIve: { rightWatts } },
  });
}

// At 192.5 W the distance is 7.5 and the share 0.3, so green is 159 - 40.5 = 118.5, rounded to
// 119. At 100 W the share is capped at 1.
test.each([
  [204, { R: 67, G: 159, B: 31 }],
  [205, { R: 79, G: 132, B: 28 }],
  [192.5, { R: 85, G: 119, B: 27 }],
  [100, { R: 128, G: 24, B: 16 }],
  [null, null],
])('the colour of %s W against a target of 200 W', (power, color) => {
  expect(powerBar(power, 200).color).toEqual(color);
});

test('the present power stands for the average on the first second of an interval only', () => {
  expect(powerBar(250, 200, { tickToDisplay: 60 }).averageIntervalPowerPercent).toBe(25);
  expect(powerBar(250, 200).averageIntervalPowerPercent).toBe(18);
});

test('an FTP of 0 leaves the bar empty', () => {
  const { smoothedPowerPercent, targetPowerPercent, averageIntervalPowerPercent } = powerBar(250, 0, { ftp: 0 });
  expect([smoothedPowerPercent, targetPowerPercent, averageIntervalPowerPercent]).toEqual([null, null, 0]);
});

// The wait ends at second 480, as 300 leaves 180 to go. A suggestion equal to the original 250
// does not count as above it, but 251 does. Properties a row leaves out are not checked.
test.each([
  [300, { suggestedFtp: 260 }, { waitTimeRemaining: 180, liveFtpAvailable: false, isAboveStartingFtp: false }],
  [480, { suggestedFtp: 250 }, { liveFtp: 250, liveFtpAvailable: true, isAboveStartingFtp: false }],
  [900, { suggestedFtp: 251 }, { waitTimeRemaining: 0, isAboveStartingFtp: true }],
  [900, null, { liveFtpCapable: false, liveFtpAvailable: false, liveFtp: 0 }],
])('the live FTP at second %i with %o', (tickToDisplay, rollingFtpSuggestionCalculator, expected) => {
  const ride = { originalFtp: 250, tickToDisplay, figures: { rollingFtpSuggestionCalculator } };
  expect(new LiveFtpViewModel(ride)).toMatchObject(expected);
});

test.each([
  [7, '0 minutes 7 seconds'],
  [61, '1 minute 1 second'],
  [3907, '1 hour 5 minutes 7 seconds'],
  [7200, '2 hours 0 minutes 0 seconds'],
])('%i seconds are spoken as "%s"', (seconds, spoken) => {
  expect(toAccessibilityDuration(seconds)).toBe(spoken);
});
