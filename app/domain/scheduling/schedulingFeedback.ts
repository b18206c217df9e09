// What scheduling shows the rider. The shell binds both tokens.

import { Token } from '@app/core/container/Token';
import type { StoredDay } from '@app/core/dates/StoredDay';

export interface ICalendarBanner {
  show(title: string, isError?: boolean, testID?: string): void;
  /** Away from the calendar, the banner offers to open it at the date. */
  showAddedToCalendarBanner(title: string, firstRelevantDate: StoredDay, testID?: string): void;
}

export const ICalendarBannerType = Token.for<ICalendarBanner>('CalendarBanner');

/** What happened to an event within a custom plan. One of the ids is given. */
export interface EventChange {
  readonly customPlanId: string;
  readonly addedEventId?: string;
  /** The event of `addedEventId` was in the plan already. */
  readonly isUpdate?: boolean;
  readonly addedStageEventId?: string;
  readonly deletedEventId?: string;
  readonly deletedStageEventId?: string;
}

export interface IAdaptPlanPrompt {
  /** Asks "Adapt Plan?" and carries out the answer. Resolves when the question is shown. */
  openAdjustPlanModal(change: EventChange): Promise<void>;
}

export const IAdaptPlanPromptType = Token.for<IAdaptPlanPrompt>('AdaptPlanPrompt');

/** The web service may write a missing id as null or as a GUID of zeros. */
export function guidIsEmpty(id: string | null | undefined): id is null | undefined {
  return !id || id === '00000000-0000-0000-0000-000000000000';
}
