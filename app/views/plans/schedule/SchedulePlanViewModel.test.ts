/*
 * Adds a plan through the view model while the test service loses an answer, and checks what the
 * rider is told and what the calendar holds. Two spies tell the failure banner from the one for
 * success, and the custom plans are counted before and after.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { getStartOfWeek, todayOf } from '@app/core/dates/StoredDay';
import { MemberService } from '@app/domain/member/MemberService';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { CustomPlanEndpoint } from '@app/domain/plans/custom/CustomPlanEndpoint';
import { failAt, openCalendar } from '@testing/calendars';
import { serviceForEachTest } from '@testing/service';
import { expect, it, vi } from 'vitest';
import { SchedulePlanViewModel } from './SchedulePlanViewModel';

const { current } = serviceForEachTest();

it('a plan whose answer is lost is on the calendar once, and the rider is told so', { timeout: 60_000 }, async () => {
  const here = await openCalendar(current.service.apiAddress);
  const { container } = here.device;
  await here.synchronised();
  const banner = container.get(BannerService).calendar;
  const failed = vi.spyOn(banner, 'show');
  const added = vi.spyOn(banner, 'showAddedToCalendarBanner');
  const catalogue = container.get(TrainingPlansService);
  catalogue.setSelectedPlan(await catalogue.getPlanById(1100));
  const earlier = await container.get(CustomPlanEndpoint).getCurrent();

  // Arranged only after the reads above, so that the lost answer cannot fall on one of them.
  failAt(current.service, here.device, 1, 'loses one answer');
  const start = getStartOfWeek(todayOf(container.get(MemberService))).add(30, 'weeks');
  await container.build(SchedulePlanViewModel).onAddToCalendar([], start, false);
  expect(failed).not.toHaveBeenCalled();
  expect(added).toHaveBeenCalledOnce();
  // One more than before means one plan: none stored would leave the count as it was, and a
  // repeated one would add two.
  expect(await container.get(CustomPlanEndpoint).getCurrent({ forceUpdate: true })).toHaveLength(earlier.length + 1);
  // Taken before the next synchronisation, which must then change nothing.
  const shown = here.entries();
  expect(await here.synchronised()).toEqual(shown);
});
