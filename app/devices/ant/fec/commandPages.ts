// The pages that command a trainer.

import { type Page, wordBytes } from './fecMessage';
import { SPINDOWN_BIT, ZERO_OFFSET_BIT } from './pageParsers';

export const BASIC_RESISTANCE_PAGE = 0x30;
export const TARGET_POWER_PAGE = 0x31;
const USER_CONFIGURATION_PAGE = 0x37;
export const CALIBRATION_PAGE = 0x01;

const unused = (count: number) => Array<number>(count).fill(0xff);

/** A value outside its field would wrap around: −50 W would ask the trainer for 16334 W. */
function fit(value: number, most: number): number {
  return Math.min(most, Math.max(0, Math.trunc(value) || 0));
}

export function targetPowerPage(watts: number): Page {
  return [TARGET_POWER_PAGE, ...unused(5), ...wordBytes(fit(watts * 4, 0xffff))];
}

/** The resistance runs from 0 to 200 half percent. */
export function basicResistancePage(halfPercent: number): Page {
  return [BASIC_RESISTANCE_PAGE, ...unused(6), fit(halfPercent, 200)];
}

/** The fixed bytes describe a bicycle of 10 kg with wheels of 0.70 m, and name no gear ratio. */
export function userConfigurationPage(kilograms: number): Page {
  return [USER_CONFIGURATION_PAGE, ...wordBytes(fit(kilograms * 100, 0xfffe)), 0xff, 0x8f, 0x0c, 70, 0];
}

export const BOTH_CALIBRATIONS_PAGE: Page = [CALIBRATION_PAGE, ZERO_OFFSET_BIT | SPINDOWN_BIT, 0, 0, 0, 0, 0, 0];
export const START_SPINDOWN_PAGE: Page = [CALIBRATION_PAGE, SPINDOWN_BIT, ...unused(6)];
export const CANCEL_CALIBRATION_PAGE: Page = [CALIBRATION_PAGE, 0, ...unused(6)];
