import { Endpoint } from '@app/api/Endpoint';
import type {
  DetectionCheck,
  PostWorkoutDetectionCheck,
  PostWorkoutOutcome,
  ReplacementProposals,
} from '@app/core/training/ftpDetection';
import type { AnnotationChanges } from '../calendar/calendarEndpoints';
import type { PlannedActivityModel } from '../calendar/plannedActivityModel';

/** The rider watches a spinner during these requests. */
const WATCHED = { camelCase: true, timeout: 10_000 };
/** The survey closes after eight seconds without this answer, and the rider would miss the new levels. */
const AFTER_SURVEY = { camelCase: true, timeout: 6000 };

export interface CalendarChanges {
  readonly Activities: AnnotationChanges<PlannedActivityModel>;
  readonly Annotations: AnnotationChanges;
}

export class KestrelDetectionEndpoint extends Endpoint {
  readonly path = 'v1/kestrel';

  async getDetection(signal?: AbortSignal): Promise<DetectionCheck> {
    return (await this.client.get<DetectionCheck>(`${this.path}/detection`, { ...WATCHED, signal })).data;
  }

  async postWorkoutDetection(outcome: PostWorkoutOutcome): Promise<PostWorkoutDetectionCheck | null> {
    const { workoutId, projectedRungmarks, ...workoutOutcomeModel } = outcome;
    const body = { workoutId, projectedRungmarks, workoutOutcomeModel };
    const url = `${this.path}/post-workout-detection`;
    return (await this.client.post<PostWorkoutDetectionCheck>(url, body, AFTER_SURVEY)).data || null;
  }

  async answer(accepted: boolean, activityId: string | null): Promise<ReplacementProposals> {
    return (await this.client.post<ReplacementProposals>(`${this.path}/answer`, { accepted, activityId }, WATCHED))
      .data;
  }

  /** The answer is in Pascal case, like the calendar's other changes. */
  async setAutomatic(enabled: boolean): Promise<CalendarChanges> {
    return (await this.client.put<CalendarChanges>(`${this.path}/automatic`, { enabled })).data;
  }
}
