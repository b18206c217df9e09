import { durationOf } from '@app/core/dates/DateTime';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { planTable, type planTranslationTable } from '@app/data/tables/planTables';
import { LazyTranslation } from '../../entities/LazyLookup';
import { observableFields } from '../../entities/observableRow';
import type { PlanCategory } from './PlanCategory';
import type { PlanService } from './planServices';
import { PlanActivity, PlanWeek, PlanWorkout, toOneDecimal } from './PlanWeek';

export type DbPlan = RowOf<typeof planTable>;
export type PlanTranslation = RowOf<typeof planTranslationTable>;

/** The names of the root categories. */
export enum PlanPhase {
  Base = 'Base',
  Build = 'Build',
  Specialty = 'Specialty',
}

interface PlanFields extends DbPlan {
  weeks: PlanWeek[];
  workouts: PlanWorkout[];
  planActivities: PlanActivity[];
}

/** A training plan of the catalogue. */
export class Plan extends observableFields<PlanFields>(
  planTable.columnsArray.map(({ propertyName }) => propertyName as keyof DbPlan),
) {
  readonly #translation = new LazyTranslation<PlanTranslation>();

  declare readonly service?: PlanService;

  constructor({ weeks, workouts, planActivities, ...row }: Partial<DbPlan>, service?: PlanService) {
    super({ ...row, shortName: row.shortName ?? '' }, {}, service);
    this.setWorkouts(workouts);
    this.setPlanActivities(planActivities);
    this.setWeeks(weeks);
  }

  setWorkouts(list?: DbPlan['workouts'] | null): void {
    this.workouts = (list ?? []).map((workout) => new PlanWorkout(workout, this.service));
  }

  setPlanActivities(list?: DbPlan['planActivities'] | null): void {
    this.planActivities = (list ?? []).map((activity) => new PlanActivity(activity));
  }

  setWeeks(list?: DbPlan['weeks'] | null): void {
    this.weeks = (list ?? []).map((week) => new PlanWeek(week, this));
  }

  /** A synchronisation brings the three lists as plain records. */
  getPropertySetter(name: string) {
    if (name === 'workouts') return this.setWorkouts;
    if (name === 'planActivities') return this.setPlanActivities;
    return name === 'weeks' ? this.setWeeks : null;
  }

  get category(): PlanCategory | null {
    return this.service?.planCategoryService.entities.get(this.categoryId) ?? null;
  }

  get isMasters(): boolean {
    return !!this.category?.isMasters;
  }

  get isPolarizedCategory(): boolean {
    return this.name.toLowerCase().includes('polarized');
  }

  /** The name of the root category. Empty for a plan without a category. */
  get planPhase(): string {
    let { category } = this;
    while (category?.parent) category = category.parent;
    return category?.name ?? '';
  }

  /** The ordinary version of a masters plan. */
  get originalEquivalentId(): number | null {
    if (this.mastersEquivalentId) return null;
    return this.service?.entityList.find(({ mastersEquivalentId }) => mastersEquivalentId === this.id)?.id ?? null;
  }

  /** The first word of the short name, such as "High". */
  get volume(): string {
    return /^(.*?) /.exec(this.shortName)?.[1] ?? '';
  }

  /** The short name of a plan in a series ends in a Roman numeral. 0 for a plan that stands alone. */
  get part(): number {
    return this.shortName.match(/I/g)?.length ?? 0;
  }

  get hoursPerWeek(): number {
    return this.perWeek((this.totalDuration ?? durationOf(0)).asHours());
  }

  get tssPerWeek(): number {
    return this.perWeek(this.totalTss);
  }

  /** Runs and swims count too. */
  get ridesPerWeek(): number {
    return this.perWeek(this.workouts.length + this.planActivities.length);
  }

  get translation(): PlanTranslation | null {
    return this.#translation.of(this.id, this.service);
  }

  get displayName(): string {
    return this.translation?.name || this.name || '';
  }

  get displayShortName(): string {
    return this.translation?.shortName || this.shortName || '';
  }

  get displayDescription(): string {
    return this.translation?.description || this.description || '';
  }

  private perWeek(total: number): number {
    return this.weeks.length === 0 ? 0 : toOneDecimal(total / this.weeks.length);
  }
}
