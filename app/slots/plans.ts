import type { Duration } from '@app/core/dates/DateTime';
import type { StoredDay } from '@app/core/dates/StoredDay';
import type { AdaptationCheckNotification } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import type { OverlappingPlansViewModel } from '@app/domain/plans/custom/OverlappingPlansViewModel';
import type { BlueprintFetchResult } from '@app/domain/plans/custom/PlanPreview';
import { slot } from './slot';

export interface AdaptPendingNotificationProps {
  readonly status: AdaptationCheckNotification;
  readonly previewAdaptations: () => void;
}

/** Floats over the bottom of the calendar while the plan is checked, and when it has changes to offer. */
export const AdaptPendingNotification = slot<AdaptPendingNotificationProps>('AdaptPendingNotification', null);

/** The primary side panel that compares the planned days with the adapted ones. */
export const AdaptOverview = slot<{ readonly onError: () => void }>('AdaptOverview');

/** The full-screen message that the adaptations are outdated. */
export const AdaptError = slot('AdaptError');

export interface AdaptActivityDetailsProps {
  readonly title: string;
  readonly description: string;
  readonly duration: Duration;
  readonly intensityFactor: number | null;
  readonly kj: number | null;
  readonly tss: number;
}

/** The bottom sheet of one activity of the overview. */
export const AdaptActivityDetails = slot<AdaptActivityDetailsProps>('AdaptActivityDetails');

/** Covers the card of an activity that an adaptation would change. */
export const AdaptationPendingImageOverlay = slot('AdaptationPendingImageOverlay', null);

/** Covers the picture of an activity that an adaptation would remove. */
export const KeepDeleteImageOverlay = slot('KeepDeleteImageOverlay', null);

/** The editor of the block of a custom plan that begins on `blockStart`. It fetches the plan itself. */
export const CustomPlanBlockAnnotation = slot<{
  readonly customPlanId: string;
  readonly blockStart: StoredDay;
}>('CustomPlanBlockAnnotation');

export interface OverlappingPlansViewProps {
  /** A view model that has found an overlap. */
  readonly vm: OverlappingPlansViewModel;
  readonly title: string;
  readonly message: string;
  /** These tell the rider the outcome. The panel closes by itself. */
  readonly onSuccess: () => void;
  readonly onError: () => void;
}

/** The primary side panel in which the rider deletes or moves plans that overlap. */
export const OverlappingPlansView = slot<OverlappingPlansViewProps>('OverlappingPlansView');
export const CustomPlanOverview = slot<{ readonly plan: BlueprintFetchResult }>('CustomPlanOverview');

export interface PlanDetailsViewProps {
  readonly planId: number;
  /** As the rider reads them. */
  readonly timeRange?: { readonly startDate: string; readonly endDate: string };
}

/** The details of a catalogue plan. */
export const PlanDetailsView = slot<PlanDetailsViewProps>('PlanDetailsView');
