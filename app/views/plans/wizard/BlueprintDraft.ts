import { inject } from '@app/core/container/inject';
import { parseDay, type StoredDay } from '@app/core/dates/StoredDay';
import { MemberService } from '@app/domain/member/MemberService';
import type { BlueprintInput } from '@app/domain/plans/custom/BlueprintInput';
import { browserNotes, type Notes } from '@platform/notes/browserNotes';
import moment from 'moment-timezone';
import type { BlueprintAnswers } from './BlueprintForm';

interface Draft {
  /** The day on which the wizard was opened. Older drafts lack it. */
  readonly openedOn?: StoredDay;
  readonly stepIndex: number;
  readonly answers: BlueprintAnswers;
  /** What may be stored of the plan, beginning with what the rider found. */
  readonly versions: readonly BlueprintInput[];
}

/** Raise it whenever the form of the answers changes: an older draft is then not offered. */
const VERSION = 2;

const DAYS = ['date', 'start', 'end', 'startDate', 'endDate', 'openedOn'];

/**
 * The wizard as the rider left it, in case the rider logs out or the page goes away beneath it: browsers reload a page
 * that has slept for a while in the background. Each plan has its own, and so has the plan that is being made.
 */
export class BlueprintDraft {
  /** The wizard may close because its rider has signed out. */
  private readonly memberId: number;

  constructor(
    members = inject(MemberService),
    private readonly notes: Notes = browserNotes,
  ) {
    this.memberId = members.loggedInMember.id;
  }

  find(customPlanId?: string): Draft | null {
    const text = this.notes.get(this.keyOf(customPlanId));
    const draft = text ? (JSON.parse(text, revive) as Draft & { readonly version?: number }) : null;
    return draft?.version === VERSION ? draft : null;
  }

  keep(draft: Draft, customPlanId?: string): void {
    this.notes.set(this.keyOf(customPlanId), JSON.stringify({ version: VERSION, ...draft }));
  }

  forget(customPlanId?: string): void {
    this.notes.delete(this.keyOf(customPlanId));
  }

  private keyOf(customPlanId = 'new'): string {
    return `plan ${this.memberId} ${customPlanId}`;
  }
}

function revive(key: string, value: unknown): unknown {
  if (typeof value !== 'string') return value;
  if (key === 'duration') return moment.duration(value);
  return DAYS.includes(key) ? parseDay(value) : value;
}
