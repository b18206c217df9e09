// The measurements of the standard sensor profiles.

import type { ReadingKind } from '../../model/sides';
import { type CharacteristicEntry, type ParsedValue, present, standardUuid } from './entries';
import { type Field, flags, ifFlag, signed, unsigned } from './fields';

export interface HeartRateValue extends ParsedValue {
  /** Beats per minute. */
  readonly value?: number;
}

/**
 * Two fields share one name, and bit 0 decides which of them is read. With 10 8C it is clear and
 * the value is the byte 0x8C, 140; with 01 04 01 it is set and the value is 0x0104, 260. Whatever
 * follows the rate is left unread.
 */
export const HeartRateMeasurement: CharacteristicEntry<HeartRateValue> = {
  uuid: standardUuid(0x2a37),
  name: 'Heart Rate Measurement',
  fields: [
    flags(1, 'Heart Rate Value Format'),
    unsigned('value', 1, ifFlag(0, 'clear')),
    unsigned('value', 2, ifFlag(0)),
  ],
  readingsIn: ({ value }) => present({ heartRate: value }),
};

export interface RevolutionData {
  /**
   * A running total, not a count since the last measurement. It wraps after two bytes for the
   * crank and four for the wheel.
   */
  readonly revolutions?: number;
  /** When the last revolution ended, in ticks of the sensor's own clock. */
  readonly eventTime?: number;
}

export interface RevolutionsValue extends ParsedValue {
  readonly wheel?: RevolutionData;
  readonly crank?: RevolutionData;
  /**
   * The augmentors add the rates. A rate that is present but undefined needs a second measurement, and one without
   * revolution data of its kind is the last one.
   */
  readonly wheelRpm?: number;
  readonly crankRpm?: number;
}

const wheel: Field = { prop: 'wheel', fields: [unsigned('revolutions', 4), unsigned('eventTime', 2)] };
const crank: Field = { prop: 'crank', concat: true, fields: [unsigned('revolutions', 2), unsigned('eventTime', 2)] };

/**
 * A measurement without crank data may still carry the last crankRpm. Asking for the crank data
 * first keeps that old rate from being reported as a new cadence, and likewise for the wheel.
 */
function renewedRates({ crank, crankRpm, wheel, wheelRpm }: RevolutionsValue): ReadingKind[] {
  return present({ cadence: crank && crankRpm, speed: wheel && wheelRpm });
}

export const CscMeasurement: CharacteristicEntry<RevolutionsValue> = {
  uuid: standardUuid(0x2a5b),
  name: 'CSC Measurement',
  fields: [
    flags(1, 'Wheel Revolution Data Present', 'Crank Revolution Data Present'),
    { ...wheel, ...ifFlag(0) },
    { ...crank, ...ifFlag(1) },
  ],
  readingsIn: renewedRates,
};

export interface CyclingPowerValue extends RevolutionsValue {
  /** Watts. */
  readonly instantaneousPower?: number;
}

/**
 * Balance and torque are listed only so that the revolution data behind them is found. Bits 1 and
 * 3 qualify their neighbours and add no bytes. With flags 2F 00 the power is followed by one byte
 * of balance, two of torque and then the crank data, as bit 4 is clear.
 */
export const CyclingPowerMeasurement: CharacteristicEntry<CyclingPowerValue> = {
  uuid: standardUuid(0x2a63),
  name: 'Cycling Power Measurement',
  fields: [
    flags(
      2,
      'Pedal Power Balance Present',
      'Pedal Power Balance Reference',
      'Accumulated Torque Present',
      'Accumulated Torque Source',
      'Wheel Revolution Data Present',
      'Crank Revolution Data Present',
    ),
    signed('instantaneousPower', 2),
    unsigned('pedalPowerBalance', 1, ifFlag(0)),
    unsigned('accumulatedTorque', 2, ifFlag(2)),
    { ...wheel, ...ifFlag(4) },
    { ...crank, ...ifFlag(5) },
  ],
  readingsIn: (value) => [...present({ power: value.instantaneousPower }), ...renewedRates(value)],
};
