/*
 * Checks that time off concerns a custom plan from today on, where today is the member's day and
 * not the device's. Each case sets the device's zone and clock, saves one planned activity of a
 * custom plan, and asks shouldAdapt about time off on that same day.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { parseDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment-timezone';
import { afterEach, expect, it, vi } from 'vitest';
import { Annotation } from '../calendar/Annotation';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import { AnnotationEditingService } from './AnnotationEditingService';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// It is the 13th by UTC in Los Angeles, and still the 12th in Auckland.
it.each([
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-12T20:00', '2024-06-12', true],
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-12T20:00', '2024-06-11', false],
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-13T08:00', '2024-06-13', true],
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-13T08:00', '2024-06-12', false],
])(
  'in %s, on a device in %s, at %s, time off on %s concerns the plan: %s',
  async (zone, timezone, now, on, concerns) => {
    vi.stubEnv('TZ', timezone);
    // Only Date is faked, so timers run on while the saving is awaited. In the first case, 20:00
    // on the 12th in Los Angeles is 15:00 on the 13th in Auckland: by the device's day, the
    // activity on the 12th would be past and the answer false.
    vi.useFakeTimers({ toFake: ['Date'], now: moment.tz(now, zone).valueOf() });
    const { container } = await openDeviceAlone({ tzdbIdentifier: zone }, { timezone });
    const activities = container.get(IPlannedActivityServiceType);
    const date = parseDay(on);
    await activities.save(activities.createDomainEntity({ memberId: 1, customPlanId: 'plan', date }));
    const timeOff = new Annotation({ typeId: AnnotationTypes.TimeOff, date, duration: durationOf(86_400_000) });
    expect(container.get(AnnotationEditingService).shouldAdapt(timeOff)).toBe(concerns);
  },
);
