/*
 * Checks the names of three open types, where `None` has no entry and so yields empty text.
 */
import { OpenType } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import { openTypeToString } from './GroupRideIcon';

it('names an open ride, and nothing else', () => {
  const { GroupRide, SoloRide, None } = OpenType;
  expect([GroupRide, SoloRide, None].map(openTypeToString)).toEqual(['Group Ride', 'Solo Ride', '']);
});
