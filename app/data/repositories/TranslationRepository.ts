import type { Locale } from '@app/core/enumerations';
import type { Filter } from '../query/Filter';
import { AsyncRepository } from './AsyncRepository';

export interface Translation {
  id: number | string;
  locale: string;
}

/** A table that holds the texts of catalogue rows, one row for each of them and each language. */
export class TranslationRepository<Row extends Translation = Translation> extends AsyncRepository<Row> {
  async findLocale(id: Row['id'], locale: Locale): Promise<Row | null> {
    const [translation] = await this.all({ filter: { id, locale } as Filter<Row> });
    return translation ?? null;
  }
}
