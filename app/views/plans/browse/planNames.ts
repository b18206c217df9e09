import type { Plan } from '@app/domain/plans/catalogue/Plan';

/** A plan is named "family - volume". A hyphen without blanks, as in "Off-Road", belongs to the family. */
export function familyName({ displayName }: Pick<Plan, 'displayName'>): string {
  return displayName.split(' - ')[0]!.trim();
}

/** The short name without the Roman numeral that counts the parts of a series. */
export function volumeName({ displayShortName }: Pick<Plan, 'displayShortName'>): string {
  return displayShortName.replace(/\s+I+\s*$/, '');
}
