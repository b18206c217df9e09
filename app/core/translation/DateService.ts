import moment from 'moment';
import { Token } from '../container/Token';
import { todayOf } from '../dates/StoredDay';
import { activeLanguage } from './activeLanguage';
import { MomentLocale } from './locales';

export const IDateServiceType = Token.for<DateService>('IDateService');

const upTo = (last: number, first: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index);

/** The choices of a picker for a date of birth, in the language on screen. */
export class DateService {
  getMonths(short = false): string[] {
    const language = moment.localeData(MomentLocale[activeLanguage().locale]);
    return short ? language.monthsShort() : language.months();
  }

  /** `month` is a name as `getMonths` gives it; without a year the current one counts. */
  getDays(month: string, year?: number): number[] {
    const index = this.getMonths().indexOf(month);
    return index < 0 ? [] : upTo(moment({ year: year || todayOf().year(), month: index }).daysInMonth(), 1);
  }

  /** As many years back as `count`, and the current one. */
  getYears(count = 100): number[] {
    const current = todayOf().year();
    return upTo(current, current - count);
  }
}
