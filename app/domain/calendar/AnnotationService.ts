/*
 * Keeps the member's annotations in a map from day id to annotations, which the base class
 * maintains. That class learns from dayIdsOf where an annotation belongs, and from isNewer whether
 * a cached row outranks an incoming one.
 */
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { dayIdOf } from '@app/core/dates/StoredDay';
import { AnnotationRepository } from '@app/data/repositories/plainRepositories';
import type { DbAnnotation } from '@app/data/tables/calendarTables';
import { DayByDayService } from '../entities/DayByDayService';
import { MemberService } from '../member/MemberService';
import { Annotation } from './Annotation';
import { isTempSyncMoment } from './tempSyncMoment';

/** The member's annotations, each listed under every day that it covers. */
export class AnnotationService extends DayByDayService<Annotation, DbAnnotation> {
  constructor(
    repository = inject(AnnotationRepository),
    readonly memberService = inject(MemberService),
  ) {
    super(repository);
  }

  get annotationsDayMap(): ReadonlyMap<string, readonly Annotation[]> {
    return this.dayMap;
  }

  getAnnotationsForDay(dayId: string): readonly Annotation[] {
    return this.entitiesOn(dayId);
  }

  createDomainEntity(row: Partial<DbAnnotation>): Annotation {
    return new Annotation(row, this);
  }

  protected dayIdsOf({ date, endDate }: Annotation): string[] {
    const dayIds: string[] = [];
    // The clone is needed because add changes the moment in place. The end day is included, so 1
    // to 3 March gives three ids.
    for (const day = date.clone(); day.isSameOrBefore(endDate); day.add(1, 'day')) dayIds.push(dayIdOf(day));
    return dayIds;
  }

  /**
   * A cached row with a temporary moment does not count as newer, whatever its date, so it cannot
   * hold off the row that comes in.
   */
  protected override isNewer(cached: DateTime, incoming: DateTime): boolean {
    return !isTempSyncMoment(cached) && super.isNewer(cached, incoming);
  }
}

export const IAnnotationServiceType = AnnotationService;
