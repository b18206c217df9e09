/*
 * Checks the annotation form and gives each field a message, or a falsy value where nothing is
 * wrong.
 */
import type { FormErrors } from '@app/components/forms/useForm';
import type { DateTime } from '@app/core/dates/DateTime';
import { toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import type { AnnotationFormValues } from '@app/domain/annotations/AnnotationEditingService';

const FIRST_YEAR = 2018;

function validateDay(date: DateTime): string | undefined {
  if (date.year() < FIRST_YEAR) return tStr('Cannot plan this far in the past.');
  // The limit itself still passes: if today is 2024-06-12, then 2026-06-12 is accepted and
  // 2026-06-13 is refused.
  const isTooLate = toStoredDay(date).isAfter(todayOf().add(2, 'years'));
  return isTooLate ? tStr('Can only plan 2 years in the future') : undefined;
}

export function validateAnnotation({ name, date, endDate }: AnnotationFormValues): FormErrors<AnnotationFormValues> {
  return {
    name: name.trim() ? undefined : tStr('You must enter a name'),
    date: validateDay(date),
    endDate: endDate && validateDay(endDate),
  };
}
