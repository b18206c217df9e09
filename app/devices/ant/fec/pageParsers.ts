// The pages that a trainer sends.

import type { SpindownResponse } from '../../model/calibration';
import { byteAt, type Page, unless, wordAt } from './fecMessage';

export enum SubPagesOfPage0x11ForFec {
  FecCalibrationRequestResponsePage_0x01 = 0x01,
  FecCalibrationStatusPage_0x02 = 0x02,
  FecGeneralDataPage_0x10 = 0x10,
  FecStationaryBikeDataPage_0x15 = 0x15,
  FecTrainerDataPage_0x19 = 0x19,
}

export const PAGE_0x10_SPEED = 'SPEED';
export const PAGE_0x19_INSTANTANEOUS_CADENCE = 'INSTANTANEOUS_CADENCE';
export const PAGE_0x19_INSTANTANEOUS_POWER_TOTAL = 'INSTANTANEOUS_POWER_TOTAL';
export const PAGE_0x19_USER_CONFIGURATION = 'USER_CONFIGURATION';

export const ZERO_OFFSET_BIT = 0x40;
export const SPINDOWN_BIT = 0x80;
export const KPH_PER_METRE_PER_SECOND = 3.6;

/** In kilometres per hour. */
export function readSpeed(page: Page): number | undefined {
  const millimetresPerSecond = unless(0xffff, wordAt(page, 4));
  return millimetresPerSecond === undefined ? undefined : (millimetresPerSecond * 3600) / 1_000_000;
}

export function readCadence(page: Page): number | undefined {
  return unless(0xff, byteAt(page, 2));
}

export function readPower(page: Page): number | undefined {
  return unless(0xfff, wordAt(page, 5) & 0xfff);
}

/** Exercise bikes send their power and cadence on a page of their own. */
export function readBikeCadence(page: Page): number | undefined {
  return unless(0xff, byteAt(page, 4));
}

export function readBikePower(page: Page): number | undefined {
  return unless(0xffff, wordAt(page, 5));
}

/** A trainer runs the calibration that it has, whichever was asked for, so the success of either counts. */
export function readCalibrationResponse(page: Page): SpindownResponse {
  const isSuccess = (byteAt(page, 1) & (SPINDOWN_BIT | ZERO_OFFSET_BIT)) !== 0;
  return {
    spinDownCalibrationSuccess: isSuccess,
    zeroOffsetCalibrationSuccess: isSuccess,
    temperature: byteAt(page, 3) * 0.5 - 25,
    zeroOffset: wordAt(page, 4),
    spinDownTime: wordAt(page, 6) / 1000,
  };
}

/** The speed in metres per second that the rider must reach before coasting, if the trainer names one. */
export function readCalibrationTargetSpeed(page: Page): number | undefined {
  const millimetresPerSecond = unless(0xffff, wordAt(page, 4));
  return millimetresPerSecond === undefined ? undefined : millimetresPerSecond / 1000;
}

export type PageValue = number | string | undefined;
type Extractor = (page: Page) => PageValue;

function byte(index: number, mask = 0xff): Extractor {
  return (page) => byteAt(page, index) & mask;
}

/** The named values of each page, by page number. */
export const pageParsers: Readonly<Record<number, Readonly<Record<string, Extractor>>>> = {
  0x10: { [PAGE_0x10_SPEED]: readSpeed },
  0x19: {
    [PAGE_0x19_INSTANTANEOUS_CADENCE]: readCadence,
    INSTANTANEOUS_POWER_LSB: byte(5),
    INSTANTANEOUS_POWER_MSN: byte(6, 0x0f),
    [PAGE_0x19_INSTANTANEOUS_POWER_TOTAL]: readPower,
    BICYCLE_POWER_CALIBRATION: byte(6, 0x10),
    RESISTANCE_CALIBRATION: byte(6, 0x20),
    [PAGE_0x19_USER_CONFIGURATION]: byte(6, 0x40),
  },
  0x36: {
    'Maximum Resistance LSB': byte(5),
    'Minimum Resistance LSB': byte(6),
    'Capabilities Basic Resistance Mode': byte(7, 0x01),
    'Capabilities Target Power Mode': byte(7, 0x02),
    'Capabilities Simulation Mode': byte(7, 0x04),
  },
  0x47: {
    'Last Received Command ID': byte(1),
    'Sequence #': byte(2),
    'Command Status': byte(3),
    Data: (page) => page.slice(4, 8).join(' '),
  },
  0x50: {
    'Manufacturer ID LSB': byte(4),
    'Manufacturer ID MSB': byte(5),
    'Model Number LSB': byte(6),
    'Model Number MSB': byte(7),
  },
};
