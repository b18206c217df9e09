/*
 * Arranges plans in a tree whose rows hold no more than a parentId: parents, sub-categories and
 * plans are looked up through the service whenever they are read. Without a service those lookups
 * give null or an empty list. Texts for display come from the translation, and from the row where
 * the translation is missing or empty. Checks on the kind of category use the stored name instead,
 * so they give the same answer in every language.
 */
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { planCategoryTable, type planCategoryTranslationTable } from '@app/data/tables/planTables';
import { LazyTranslation } from '../../entities/LazyLookup';
import { observableRow } from '../../entities/observableRow';
import type { Plan } from './Plan';
import type { PlanCategoryService } from './planServices';

export type DbPlanCategory = RowOf<typeof planCategoryTable>;
export type PlanCategoryTranslation = RowOf<typeof planCategoryTranslationTable>;

/** A node of the tree that arranges the catalogue's plans. Its roots are the phases. */
export class PlanCategory extends observableRow(planCategoryTable) {
  readonly #translation = new LazyTranslation<PlanCategoryTranslation>();

  declare readonly service?: PlanCategoryService;

  constructor(row: DbPlanCategory, service?: PlanCategoryService) {
    super(row, {}, service);
  }

  get parent(): PlanCategory | null {
    // Null also when the parent is not among the service's entities. Such a category then passes
    // for a root, and displayPhaseName adds "Phase" to it.
    return this.parentId === null ? null : (this.service?.entities.get(this.parentId) ?? null);
  }

  get isTriCategory(): boolean {
    // Looks one level up and no further: Sprint below Triathlete counts, but a child of Sprint
    // would need "triathlon" in its own name.
    const isForTriathletes = [this, this.parent].some((category) => isNamed(category, 'triathlete'));
    return isForTriathletes || this.name.toLowerCase().includes('triathlon');
  }

  get isSpecialtyPhase(): boolean {
    return isNamed(this.parent, 'specialty');
  }

  get subCategories(): PlanCategory[] {
    return inOrder(this.service?.categoryGroups.get(this.id));
  }

  get plans(): Plan[] {
    return inOrder(this.service?.planService.plansByCategory.get(this.id));
  }

  get translation(): PlanCategoryTranslation | null {
    return this.#translation.of(this.id, this.service);
  }

  get displayName(): string {
    return this.translation?.name || this.name || '';
  }

  /** As "Masters Base Phase" for a phase, and as "Masters Road" below one. */
  get displayPhaseName(): string {
    return `${this.isMasters ? 'Masters ' : ''}${this.displayName}${this.parent ? '' : ' Phase'}`;
  }

  get displayShortName(): string {
    return this.translation?.shortName || this.shortName || '';
  }

  get displayDescription(): string {
    return this.translation?.description || this.description || '';
  }

  get displayForRidersWho(): string {
    return this.translation?.forRidersWho || this.forRidersWho || '';
  }
}

/** By the stored name in lower case, which is the same in every language. */
export const isNamed = (category: PlanCategory | null, name: string) => category?.name.toLowerCase() === name;

function inOrder<Item extends { sortOrder: number }>(items: readonly Item[] = []): Item[] {
  // toSorted makes a new array, so the groups that the service holds keep their own order.
  return items.toSorted((one, other) => one.sortOrder - other.sortOrder);
}
