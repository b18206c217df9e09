// The catalogue of training plans, which is the same for every member. Plans and categories refer to each other.

import { inject } from '@app/core/container/inject';
import { groupify } from '@app/core/tools/collections';
import {
  PlanCategoryRepository,
  PlanCategoryTranslationRepository,
  PlanItemTranslationRepository,
  PlanRepository,
  PlanTranslationRepository,
  PlanWeekTranslationRepository,
} from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import { computed, makeObservable } from 'mobx';
import { MemberService } from '../../member/MemberService';
import { IPartialWorkoutServiceType } from '../../workouts/PartialWorkoutService';
import { type DbPlan, Plan, PlanPhase } from './Plan';
import { type DbPlanCategory, PlanCategory } from './PlanCategory';

/** The key of `categoryGroups` under which the categories without a parent stand. */
const TOP_LEVEL = -1;

/**
 * Keeps the categories as entities, and finds the phases among them by name, parent and masters
 * flag. Each entity is given this service, and can reach the other categories and the plans
 * through it.
 */
export class PlanCategoryService extends DomainService<PlanCategory, DbPlanCategory> {
  static readonly singleton = true;

  /**
   * `PlanService` injects this service as soon as it is constructed, so this side asks for the
   * plans lazily. If both were eager, neither could be constructed before the other.
   */
  constructor(
    repository = inject(PlanCategoryRepository),
    readonly memberService = inject(MemberService),
    readonly translationRepository = inject(PlanCategoryTranslationRepository),
    private readonly plans: () => PlanService = inject.lazy(PlanService),
  ) {
    super(repository);
    makeObservable(this, { categoryGroups: computed });
  }

  get planService(): PlanService {
    return this.plans();
  }

  /** The cached categories by their parent's id. */
  get categoryGroups(): ReadonlyMap<number, readonly PlanCategory[]> {
    // `||` puts a parent of 0 under the top-level key as well as a missing one. `phase` is
    // stricter: a category with parent 0 is in the group -1, but is never found as a phase.
    return groupify(this.entityList, ({ parentId }) => parentId || TOP_LEVEL);
  }

  get basePhaseCategory(): PlanCategory | null {
    return this.phase(PlanPhase.Base, { isMasters: false });
  }

  get buildPhaseCategory(): PlanCategory | null {
    return this.phase(PlanPhase.Build, { isMasters: false });
  }

  get specialtyPhaseCategory(): PlanCategory | null {
    return this.phase(PlanPhase.Specialty, { isMasters: false });
  }

  get mastersBasePhaseCategory(): PlanCategory | null {
    return this.phase(PlanPhase.Base, { isMasters: true });
  }

  get mastersBuildPhaseCategory(): PlanCategory | null {
    return this.phase(PlanPhase.Build, { isMasters: true });
  }

  get mastersSpecialtyPhaseCategory(): PlanCategory | null {
    return this.phase(PlanPhase.Specialty, { isMasters: true });
  }

  createDomainEntity(row: DbPlanCategory): PlanCategory {
    return new PlanCategory(row, this);
  }

  private phase(name: string, { isMasters }: { isMasters: boolean }): PlanCategory | null {
    // The name must match exactly, and a missing masters flag counts as false. With several
    // matches the first in the list wins; until the cache holds one, the result is null.
    const isPhase = (category: PlanCategory) =>
      category.name === name && category.parentId === null && !!category.isMasters === isMasters;
    return this.entityList.find(isPhase) ?? null;
  }
}

export class PlanService extends DomainService<Plan, DbPlan> {
  static readonly singleton = true;

  constructor(
    repository = inject(PlanRepository),
    readonly memberService = inject(MemberService),
    readonly planCategoryService = inject(PlanCategoryService),
    readonly partialWorkoutService = inject(IPartialWorkoutServiceType),
    readonly translationRepository = inject(PlanTranslationRepository),
    readonly weekTranslationRepository = inject(PlanWeekTranslationRepository),
    readonly itemTranslationRepository = inject(PlanItemTranslationRepository),
  ) {
    super(repository);
    makeObservable(this, { plansByCategory: computed });
  }

  /**
   * Plans stand only under their own category's id. If category 2 has the child 5 and a plan
   * belongs to 5, a lookup of 2 does not find it, so `TrainingPlansService.plans` goes through the
   * children. A category without plans has no entry at all.
   */
  get plansByCategory(): ReadonlyMap<number, readonly Plan[]> {
    return groupify(this.entityList, ({ categoryId }) => categoryId);
  }

  createDomainEntity(row: DbPlan): Plan {
    return new Plan(row, this);
  }
}

/**
 * These constants are the classes themselves, so injecting by either name asks the container for
 * the same key.
 */
export const IPlanCategoryServiceType = PlanCategoryService;
export const IPlanServiceType = PlanService;
