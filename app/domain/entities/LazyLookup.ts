import { Locale } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import type { Translation, TranslationRepository } from '@app/data/repositories/TranslationRepository';
import { observable, runInAction } from 'mobx';

/** A value that an entity fetches when it is first read, and again when the key that it depends on has changed. */
export class LazyLookup<Value> {
  private readonly found = observable.box<{ key: string; value: Value } | null>(null, { deep: false });
  private pendingKey: string | null = null;
  private lastFetch = Promise.resolve();

  /** Null until the value has arrived. A lookup that fails or finds nothing is repeated at a later read. */
  read(key: string, lookUp: () => Promise<Value | null>): Value | null {
    const found = this.found.get();
    if (found?.key === key) return found.value;
    if (this.pendingKey !== key) this.lastFetch = this.fetch(key, lookUp);
    return null;
  }

  /** Resolves when the lookup that the last read started has ended. */
  settled(): Promise<void> {
    return this.lastFetch;
  }

  private async fetch(key: string, lookUp: () => Promise<Value | null>): Promise<void> {
    this.pendingKey = key;
    const value = await lookUp().catch((failure: unknown) => {
      logFailure('A lookup in the database failed', failure);
      return null;
    });
    if (this.pendingKey !== key) return;
    this.pendingKey = null;
    if (value !== null) runInAction(() => this.found.set({ key, value }));
  }
}

interface TranslatedService<Row extends Translation> {
  readonly memberService: { readonly current: { readonly locale: Locale | null } | null };
  readonly translationRepository: TranslationRepository<Row>;
}

/** The texts of a catalogue entity in the member's language. The catalogue's own texts are English. */
export class LazyTranslation<Row extends Translation> extends LazyLookup<Row> {
  of(id: Row['id'], service: TranslatedService<Row> | undefined): Row | null {
    const locale = service?.memberService.current?.locale;
    if (!locale || locale === Locale.English) return null;
    return this.read(locale, () => service.translationRepository.findLocale(id, locale));
  }
}
