/*
 * Holds the state behind the workout details and loads it for either a workout or a planned
 * activity. Opening clears the old state, records the opener and starts a load, whose result is
 * stored only if no later load or closing has overtaken it. An undefined workout state means that
 * the details are closed or still loading, and the methods called from neighbouring panels check
 * for that. Changes replace the state object as a whole, because observers follow references and
 * not the fields inside.
 */
import { ISidePanelServiceType } from '@app/components/side-panel/ISidePanelService';
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { OpenType } from '@app/core/enumerations';
import { logFailureOf } from '@app/core/logging/failures';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import type { Workout } from '@app/domain/workouts/Workout';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { NavigationService } from '@app/navigation/NavigationService';
import type {
  MockRideOptions,
  WorkoutDetailsProps,
  WorkoutDetailsSubject,
  WorkoutDetailsVariantType,
} from '@app/slots/workouts';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { makeAutoObservable, runInAction } from 'mobx';

/**
 * For the open rides both workouts are null. Otherwise one version may be missing, for example an
 * inside workout that has no outside equivalent.
 */
export interface WorkoutState {
  readonly inside: Workout | null;
  readonly outside: Workout | null;
  /** "group" and "solo" are planned open rides, which have no workout. */
  readonly selection: 'inside' | 'outside' | 'group' | 'solo';
}

/** What the details panel is about. The panels that stand beside it on a tablet read and change the same state. */
export class WorkoutDetailsService {
  static readonly singleton = true;

  workoutState: WorkoutState | undefined = undefined;
  plannedActivity: PlannedActivity | undefined = undefined;
  date: DateTime | undefined = undefined;
  variantType: WorkoutDetailsVariantType | undefined = undefined;
  selectedAlternateWorkout: Workout | undefined = undefined;
  isAlternatePanelOpen = false;
  /** The props of the panel that the state belongs to. */
  opener: WorkoutDetailsProps | null = null;

  private readonly requests = new LatestOnly();

  constructor(
    private readonly workouts = inject(IWorkoutServiceType),
    private readonly summaries = inject(IPartialWorkoutServiceType),
    private readonly panels = inject(ISidePanelServiceType),
    private readonly navigation = inject(NavigationService),
  ) {
    // With deep set to false, MobX notices an assignment to a field of this class but not a change
    // within the assigned object.
    makeAutoObservable(this, {}, { deep: false });
  }

  /**
   * The open rides take the second branch too and yield null, because their outside workout is
   * null.
   */
  get workout(): Workout | null {
    const state = this.workoutState;
    return (state?.selection === 'inside' ? state.inside : state?.outside) ?? null;
  }

  /**
   * Clearing comes first, since it also drops running requests and the opener. Done after the load
   * had begun, it would discard that load.
   */
  init(props: WorkoutDetailsProps): Promise<void> {
    this.deconstruct();
    this.opener = props;
    this.variantType = props.variantType;
    this.date = props.date;
    return this.calculateAndSetState(props);
  }

  /** A panel passes the props it gave to `init`, because it may unmount after the next panel has opened. */
  deconstruct(opener = this.opener): void {
    // Openers are compared by identity. If panel B opens before panel A unmounts, A passes its own
    // props, they differ from B's, and B's state stays. A call without an argument clears whatever
    // is open.
    if (opener !== this.opener) return;
    this.requests.drop();
    this.opener = null;
    this.workoutState = undefined;
    this.selectedAlternateWorkout = undefined;
    this.variantType = undefined;
    this.isAlternatePanelOpen = false;
  }

  async calculateAndSetState(subject: WorkoutDetailsSubject): Promise<void> {
    // The request begins before the early return on purpose. If workout 5 is shown, 7 is loading
    // and 5 is chosen again, nothing needs loading, but the pending result for 7 must be
    // discarded.
    const isWanted = this.requests.begin();
    if (subject.type === 'workout' && subject.workout.id === this.workoutState?.inside?.id) return;
    const state = await this.calculateWorkoutState(subject);
    if (!isWanted()) return;
    // Code after an await is no longer inside the action that MobX wrapped around the method. One
    // action for both fields keeps observers from seeing an activity together with the workout of
    // another.
    runInAction(() => {
      this.plannedActivity = subject.type === 'plannedActivity' ? subject.plannedActivity : undefined;
      this.workoutState = state;
    });
  }

  /**
   * An outside version already attached to the workout is used without a request. Otherwise it is
   * fetched by the equivalent's id, or by the workout's own id if none is given.
   */
  async calculateWorkoutState(subject: WorkoutDetailsSubject): Promise<WorkoutState> {
    if (subject.type === 'plannedActivity') return this.stateOfPlanned(subject.plannedActivity);
    const { workout } = subject;
    const outside = workout.hasOutside
      ? (workout.outsideWorkout ?? (await this.getOutsideWorkout(workout.outsideEquivalentId || workout.id)))
      : null;
    return { inside: workout, outside, selection: workout.isOutside ? 'outside' : 'inside' };
  }

  getOutsideWorkout(id: number): Promise<Workout | null> {
    return this.workouts.get(id);
  }

  /**
   * Throws if no state is set, unlike the preview methods, which then do nothing.
   */
  updateWorkoutSelection(selection: WorkoutState['selection']): void {
    this.update({ selection });
  }

  /** Shows what a form beside the details has chosen. The details may have been closed in the meantime. */
  preview(state: WorkoutState): void {
    if (this.workoutState) this.update(state);
  }

  /** Shows the planned activity as it is stored again. */
  endPreview(): void {
    if (!this.workoutState || !this.plannedActivity) return;
    // Nobody awaits this reload, so its failure is logged here.
    logFailureOf(this.showPlanned(this.plannedActivity), 'The planned activity was not shown again');
  }

  /** An activity that is saved after its details were closed does not bring them back. */
  readonly showPlanned = async (plannedActivity: PlannedActivity): Promise<void> => {
    // If the details close while this load is running, closing drops the request and the result is
    // ignored.
    if (this.workoutState) await this.calculateAndSetState({ type: 'plannedActivity', plannedActivity });
  };

  setSelectedAlternateWorkout(workout: Workout): void {
    this.selectedAlternateWorkout = workout;
  }

  setIsAlternatePanelOpen(isOpen: boolean): void {
    this.isAlternatePanelOpen = isOpen;
  }

  /** Opens the player once the panels have slid away. */
  handleLoadWorkout(
    workout: Workout | null,
    plannedActivity?: PlannedActivity,
    shouldMockRide?: MockRideOptions,
  ): void {
    if (!workout) return;
    // The ids are read now, because the callback runs later, when the panels have been left.
    const params = { id: workout.id, plannedActivityId: plannedActivity?.id, shouldMockRide };
    this.panels.leaveFor(() => this.navigation.navigateTo.workoutPlayer(params));
  }

  private update(changes: Partial<WorkoutState>): void {
    if (!this.workoutState) throw new Error('You cannot update workout state before it is set');
    this.workoutState = { ...this.workoutState, ...changes };
  }

  /**
   * Open rides are settled first, as they have no workout to look up. For the rest, the summary
   * tells which version was planned. That version must exist or the load fails, while its
   * counterpart may be null.
   */
  private async stateOfPlanned({ openType, workoutId, originalWorkoutId }: PlannedActivity): Promise<WorkoutState> {
    if (openType) return { inside: null, outside: null, selection: openType === OpenType.GroupRide ? 'group' : 'solo' };
    const planned = workoutId ? await this.summaries.get(workoutId) : null;
    if (!planned) throw new Error('There was an error getting lazyPartialWorkout - should not happen since we preload');
    if (planned.isOutside) {
      // An outside workout does not lead back to its inside version here, so without an original
      // id the summaries are searched for one that points to it. If outside workout 70 is planned
      // and summary 12 has 70 as its equivalent, 12 becomes the inside workout. The first match is
      // taken.
      const [named] = originalWorkoutId
        ? []
        : await this.summaries.fetchEntities({ filter: { outsideEquivalentId: planned.id } });
      const inside = await this.workouts.get(originalWorkoutId ?? named?.id ?? 0);
      return { inside, outside: await this.require(planned.id, 'outside'), selection: 'outside' };
    }
    const inside = await this.require(planned.id, 'inside');
    const outside = inside.outsideEquivalentId ? await this.getOutsideWorkout(inside.outsideEquivalentId) : null;
    return { inside, outside, selection: 'inside' };
  }

  /**
   * A null or zero id fails in the same way as a workout that is not found, without a request.
   */
  private async require(id: number | null, version: 'inside' | 'outside'): Promise<Workout> {
    const workout = id ? await this.workouts.get(id) : null;
    if (!workout) throw new Error(`There was an error fetching the ${version} workout`);
    return workout;
  }
}
