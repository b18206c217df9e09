import { useContainer } from '@app/core/container/useContainer';
import { kgToLbs, roundUnits } from '@app/core/units/conversions';
import type { Member } from './Member';
import { MemberService } from './MemberService';

/** The FTP in watts and in watts per kilogram, and the weight in the member's unit. A weight of 0 is unknown. */
export function fitnessMetricsOf({ ftp, weightKg, isMetric }: Pick<Member, 'ftp' | 'weightKg' | 'isMetric'>) {
  return {
    ftp,
    wattsPerKg: weightKg ? roundUnits(ftp / weightKg, 2) : 0,
    weight: weightKg ? roundUnits(isMetric ? weightKg : kgToLbs(weightKg), 1) : 0,
  };
}

export function useFitnessMetrics() {
  return fitnessMetricsOf(useContainer(MemberService).loggedInMember);
}
