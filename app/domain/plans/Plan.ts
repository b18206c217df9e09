/*
 * Wraps a catalogue plan's row and adds its category and the texts to display. The texts come from
 * the translation found through the plan service, with the row's own columns as fallback.
 */
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { planTable, type planTranslationTable } from '@app/data/tables/planTables';
import { LazyTranslation } from '../entities/LazyLookup';
import { observableRow } from '../entities/observableRow';
import type { PlanCategory } from './PlanCategory';
import type { PlanService } from './planServices';

export type DbPlan = RowOf<typeof planTable>;
export type PlanTranslation = RowOf<typeof planTranslationTable>;

/** A training plan of the catalogue. */
export class Plan extends observableRow(planTable) {
  readonly #translation = new LazyTranslation<PlanTranslation>();

  /**
   * The service is optional: a plan built without one still works, but its category is null.
   */
  constructor(
    row: DbPlan,
    readonly service?: PlanService,
  ) {
    super(row);
  }

  get category(): PlanCategory | null {
    return this.service?.planCategoryService.entities.get(this.categoryId) ?? null;
  }

  get translation(): PlanTranslation | null {
    return this.#translation.of(this.id, this.service);
  }

  get displayName(): string {
    // With || an empty translated name also falls back to the row's name, which ?? would not do.
    // The other display texts follow the same rule.
    return this.translation?.name || this.name || '';
  }

  get displayShortName(): string {
    return this.translation?.shortName || this.shortName || '';
  }

  get displayDescription(): string {
    return this.translation?.description || this.description || '';
  }
}
