import { Token } from '../container/Token';

/** The choices of a picker for a date of birth, in the language on screen. */
export interface IDateService {
  getMonths(short?: boolean): string[];
  /** `month` is a name as `getMonths` gives it; without a year the current one counts. */
  getDays(month: string, year?: number): number[];
  /** As many years back as `count`, and the current one. */
  getYears(count?: number): number[];
}

export const IDateServiceType = Token.for<IDateService>('IDateService');
