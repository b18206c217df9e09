/*
 * Holds the edits made in the filter controls and passes them to the shared filter service. Reads
 * go through selection, which prefers the queue to the applied filters. Changes go through edit,
 * which builds a complete new set of filters, and applyQueuedOptions then hands that set over.
 * init loads the zones and profiles that the options are made from, and the profile names in the
 * member's language.
 */
import { inject } from '@app/core/container/inject';
import { ProgressionId } from '@app/core/enumerations';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { WorkoutProfileTranslationRepository } from '@app/data/repositories/plainRepositories';
import { IProgressionServiceType } from '@app/domain/levels/ProgressionService';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { IWorkoutProfileServiceType } from '@app/domain/workouts/WorkoutProfileService';
import { isTablet } from '@platform/device/startFlags';
import { makeAutoObservable, runInAction } from 'mobx';
import {
  countSelected,
  type FilterKind,
  type FilterLists,
  type FilterValues,
  NO_FILTERS,
  type SortOption,
  type WorkoutFilters,
  type ZoneProfile,
} from '../query/workoutFilters';
import { WorkoutsFilterService } from '../query/WorkoutsFilterService';

/**
 * Edits the filters for one panel or bar. On a tablet the list is in sight and every tick applies at once. On a phone
 * the ticks are queued until they are applied, and are lost with the view model if they are not.
 */
export class FilterViewModel {
  /**
   * Null means that no edit is waiting, and the controls then follow the shared filters, including
   * changes made by another view model.
   */
  private queue: WorkoutFilters | null = null;
  private translatedProfileNames = new Map<number, string | null>();

  constructor(
    private readonly isQueued = !isTablet,
    private readonly filterState = inject(WorkoutsFilterService),
    private readonly zones = inject(IProgressionServiceType),
    private readonly profiles = inject(IWorkoutProfileServiceType),
    private readonly profileTranslations = inject(WorkoutProfileTranslationRepository),
    private readonly members = inject(MemberService),
  ) {
    // With deep off, MobX observes the assignment of a field and not changes inside its value. The
    // queue and the map of names must therefore be replaced whole, or the controls would not
    // redraw.
    makeAutoObservable(this, {}, { deep: false });
  }

  /** What the controls show. */
  get selection(): WorkoutFilters {
    return this.queue ?? this.filterState.filters;
  }

  get totalFilterItemsSelected(): number {
    return countSelected(this.selection);
  }

  /**
   * Keeps the fixed order of zones and leaves out those the service does not hold. Sprint is
   * hidden from members with the role. Without a current member nothing is hidden.
   */
  get progressionFilterOptions(): ProgressionId[] {
    const hidden = this.members.current?.hasRole(Roles.RidegradesV2EarlyAccess) ? ProgressionId.Sprint : null;
    return PROGRESSION_ORDER.filter((zone) => zone !== hidden && this.zones.entities.has(zone));
  }

  /**
   * Names are fetched only when the member has a locale. Otherwise the map stays empty and the
   * profiles' own names are shown. The assignment follows an await, so it needs an action of its
   * own.
   */
  async init(): Promise<void> {
    await Promise.all([this.zones.load(), this.profiles.load()]);
    const locale = this.members.current?.locale;
    const translations = locale ? await this.profileTranslations.all({ filter: { locale } }) : [];
    runInAction(() => (this.translatedProfileNames = new Map(translations.map(({ id, name }) => [id, name]))));
  }

  /**
   * A zone with no entry in the map offers all profiles. A translation that is missing, null or
   * empty gives way to the profile's own name.
   */
  profileOptions(zone: ProgressionId): { readonly profileId: number; readonly displayValue: string }[] {
    const profiles = this.profiles.workoutProfilesByProgression.get(zone) ?? this.profiles.entityList;
    return profiles.map(({ id, name }) => ({
      profileId: id,
      displayValue: this.translatedProfileNames.get(id) || name,
    }));
  }

  selected<Kind extends FilterKind>(kind: Kind): readonly FilterValues[Kind][] {
    const lists: FilterLists = this.selection;
    return lists[kind];
  }

  /**
   * The value is taken out before it is added, so ticking it twice leaves one entry. It also moves
   * to the end: ticking A in [A, B] gives [B, A].
   */
  setSelected<Kind extends FilterKind>(kind: Kind, value: FilterValues[Kind], isTicked: boolean): void {
    const others = this.selected(kind).filter((other) => other !== value);
    this.edit({ [kind]: isTicked ? [...others, value] : others });
  }

  /**
   * Profiles are compared by zone and id, because the controls build a new object for each call
   * and a comparison by reference would never match.
   */
  isProfileOptionSelected(profile: ZoneProfile): boolean {
    return this.selection.selectedProfileFilterOptions.some((other) => isSame(other, profile));
  }

  handleProfileFilterChange(profile: ZoneProfile, isTicked: boolean): void {
    const others = this.selection.selectedProfileFilterOptions.filter((other) => !isSame(other, profile));
    this.edit({ selectedProfileFilterOptions: isTicked ? [...others, profile] : others });
  }

  handleInstructionsFilterOptionChange(isTicked: boolean): void {
    this.edit({ selectedInstructionFilterOption: isTicked });
  }

  handleSelectedSortOptionChange(option: SortOption): void {
    this.edit({ selectedSortOption: option });
  }

  /**
   * Clearing is an edit like the others: on a phone the applied filters stay until the queue is
   * applied.
   */
  handleFilterClear(): void {
    this.edit(NO_FILTERS);
  }

  /**
   * Without a queue nothing is written, so a view model that has no edits cannot overwrite what
   * another one applied.
   */
  applyQueuedOptions(): void {
    if (this.queue) this.filterState.setFilters(this.queue);
    this.queue = null;
  }

  /**
   * A profile may stay only while its zone is ticked. With Tempo and its profile 7 ticked,
   * unticking Tempo leaves no zones, so the filter removes the profile too. The rule is applied to
   * the merged result, so it holds whichever list changed. Without queuing, the result passes
   * through the queue and is applied at once.
   */
  private edit(changes: Partial<WorkoutFilters>): void {
    const edited = { ...this.selection, ...changes };
    const { selectedProgressionFilterOptions: zones, selectedProfileFilterOptions: profiles } = edited;
    this.queue = { ...edited, selectedProfileFilterOptions: profiles.filter(({ zone }) => zones.includes(zone)) };
    if (!this.isQueued) this.applyQueuedOptions();
  }
}

const isSame = (one: ZoneProfile, other: ZoneProfile) => one.zone === other.zone && one.profileId === other.profileId;
