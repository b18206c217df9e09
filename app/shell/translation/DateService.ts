/*
 * Supplies the month names, days and years for choosing a date, with names in the active language.
 */
import { activeLanguage } from '@app/core/translation/activeLanguage';
import type { IDateService } from '@app/core/translation/IDateService';
import { MomentLocale } from '@app/core/translation/locales';
import moment from 'moment';

/**
 * Both ends are included: `upTo(3, 1)` gives 1, 2, 3.
 */
const upTo = (last: number, first: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index);

export class DateService implements IDateService {
  getMonths(short = false): string[] {
    const language = moment.localeData(MomentLocale[activeLanguage().locale]);
    return short ? language.monthsShort() : language.months();
  }

  getDays(month: string, year?: number): number[] {
    // `month` must be a full name in the active language; any other text yields an empty list.
    const index = this.getMonths().indexOf(month);
    // The year decides February: 29 days in 2024, 28 in 2023. Without a year the current one
    // counts.
    return index < 0 ? [] : upTo(moment({ year: year || moment().year(), month: index }).daysInMonth(), 1);
  }

  getYears(count = 100): number[] {
    const current = moment().year();
    // Ascending, and one longer than `count`: 100 gives 101 years.
    return upTo(current, current - count);
  }
}
