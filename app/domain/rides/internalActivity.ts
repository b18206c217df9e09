import { isTestId } from '@app/core/training/workoutIds';

/** Whether the member has ridden a workout other than an FTP test. */
export function checkHasInternalActivity(
  records: readonly { readonly memberId: number; readonly workoutId: number | null }[],
  memberId: number,
): boolean {
  return records.some((record) => record.memberId === memberId && !!record.workoutId && !isTestId(record.workoutId));
}
