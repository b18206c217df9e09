import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { makeAutoObservable, runInAction } from 'mobx';
import { Plan } from './Plan';
import { isNamed, type PlanCategory } from './PlanCategory';
import { PlanEndpoint } from './PlanEndpoint';
import { IPlanCategoryServiceType, IPlanServiceType } from './planServices';

export interface PlanBrowsing {
  /** "base", "build" or "specialty". */
  readonly categoryType: string;
  /** The stored name of a group below Specialty, in lower case. */
  readonly subCategoryType?: string | null;
  readonly isMasters?: boolean;
}

/** Where the rider is in the catalogue of plans. All screens and panels that browse it share this. Observable. */
export class TrainingPlansService {
  static readonly singleton = true;

  categoryType: string | null = null;
  subCategoryType: string | null = null;
  isMasters = false;
  selectedPlan: Plan | null = null;
  /** A count, because on a tablet the rider can pick another plan while the workouts of the last one are being read. */
  private workoutReads = 0;

  constructor(
    private readonly categoryService = inject(IPlanCategoryServiceType),
    private readonly planService = inject(IPlanServiceType),
    private readonly onlineService: Pick<OnlineService, 'isOnline'> = inject(OnlineService),
    private readonly planEndpoint: Pick<PlanEndpoint, 'getAdaptedAdHocPlan'> = inject(PlanEndpoint),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  /** The phase that is shown. It follows the cache, which the first synchronisation fills after the screen opened. */
  get category(): PlanCategory | null {
    const { categoryService: phases, categoryType, isMasters } = this;
    if (categoryType === 'base') return isMasters ? phases.mastersBasePhaseCategory : phases.basePhaseCategory;
    if (categoryType === 'build') return isMasters ? phases.mastersBuildPhaseCategory : phases.buildPhaseCategory;
    if (categoryType !== 'specialty') return null;
    return isMasters ? phases.mastersSpecialtyPhaseCategory : phases.specialtyPhaseCategory;
  }

  get subCategory(): PlanCategory | null {
    const { subCategoryType } = this;
    return (subCategoryType && this.category?.subCategories.find((each) => isNamed(each, subCategoryType))) || null;
  }

  /** The families whose plans are listed. */
  get phaseCategories(): PlanCategory[] {
    return (this.subCategory ?? this.category)?.subCategories ?? [];
  }

  /** A synchronisation brings the categories some seconds before their plans. */
  get hasPlansInPhase(): boolean {
    return this.phaseCategories.some(({ id }) => this.plans(id).length > 0);
  }

  get isTriathlon(): boolean {
    return isNamed(this.subCategory, 'triathlete');
  }

  /** False in a group of disciplines that has no masters version. */
  get shouldShowMastersToggle(): boolean {
    if (!this.subCategory || this.isMasters) return true;
    const groups = this.categoryService.mastersSpecialtyPhaseCategory?.subCategories ?? [];
    return groups.some(({ name }) => name === this.subCategory?.name);
  }

  get isLoadingWorkoutsForPlan(): boolean {
    return this.workoutReads > 0;
  }

  /** Rejects when the catalogue cannot be read. */
  async loadAndSetupPlans({ categoryType, subCategoryType = null, isMasters = false }: PlanBrowsing): Promise<void> {
    runInAction(() => Object.assign(this, { categoryType, subCategoryType, isMasters }));
    if (!this.planService.loaded || !this.categoryService.loaded) await this.getPlans();
  }

  /** Switches between the masters plans and the others, and stays in the same phase and discipline. */
  updateMastersPlanCategory(): Promise<void> {
    const { categoryType, subCategoryType, isMasters } = this;
    return this.loadAndSetupPlans({ categoryType: categoryType ?? 'base', subCategoryType, isMasters: !isMasters });
  }

  cleanUp(): void {
    this.cleanUpCategory();
    this.cleanUpSubCategory();
  }

  cleanUpCategory(): void {
    this.categoryType = null;
  }

  cleanUpSubCategory(): void {
    this.subCategoryType = null;
  }

  /** Everything is again as it was before the rider opened the catalogue. */
  dispose(): void {
    this.cleanUp();
    this.isMasters = false;
    this.selectedPlan = null;
  }

  /** The plans of a category's children, or its own if it has no children. Not sorted. */
  plans(categoryId: number): Plan[] {
    const ids = this.categoryService.categoryGroups.get(categoryId)?.map(({ id }) => id) ?? [categoryId];
    return ids.flatMap((id) => this.planService.plansByCategory.get(id) ?? []);
  }

  getPlanById(planId: number): Promise<Plan | null> {
    return this.planService.get(planId);
  }

  isCached(planId: number): boolean {
    return this.planService.entities.has(planId);
  }

  setSelectedPlan(plan: Plan | null): void {
    this.selectedPlan = plan;
  }

  /** Reads the summaries of the selected plan's workouts. */
  async getWorkoutsForPlan(): Promise<void> {
    if (!this.selectedPlan) return;
    runInAction(() => this.workoutReads++);
    try {
      await this.readWorkouts(this.selectedPlan);
    } finally {
      runInAction(() => this.workoutReads--);
    }
  }

  /**
   * Selects the plan, and gives it with workouts at the rider's levels. That version is neither cached nor selected.
   * Without an answer from the web service, the plan comes as it stands in the catalogue.
   */
  async getAdaptedPlan(planId: number, initWorkoutsForPlan = false): Promise<Plan | null> {
    if (this.selectedPlan?.id !== planId) this.setSelectedPlan(await this.getPlanById(planId));
    const stock = this.selectedPlan;
    if (!stock) return null;
    if (initWorkoutsForPlan) await this.getWorkoutsForPlan();
    if (!this.onlineService.isOnline) return stock;
    try {
      const adapted = new Plan(await this.planEndpoint.getAdaptedAdHocPlan(planId), this.planService);
      await this.readWorkouts(adapted);
      return adapted;
    } catch (failure) {
      console.debug("Couldn't retrieve adapted plan. Falling back to stock plan", failure);
      return stock;
    }
  }

  /** From here on, the two caches follow their tables by themselves. */
  private async getPlans(): Promise<void> {
    await Promise.all([this.planService.fetchEntities(), this.categoryService.fetchEntities()]);
    this.planService.setLoaded(true);
    this.categoryService.setLoaded(true);
  }

  private async readWorkouts({ workouts }: Plan): Promise<void> {
    await this.planService.partialWorkoutService.batchGetByIds([...new Set(workouts.map(({ id }) => id))]);
  }
}
