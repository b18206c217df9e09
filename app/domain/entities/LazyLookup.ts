import { Locale } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import type { Translation, TranslationRepository } from '@app/data/repositories/TranslationRepository';
import { notReadYet } from '@app/data/services/lazyEntity';
import { observable, runInAction } from 'mobx';

/** A value that an entity fetches when it is first read, and again when the key that it depends on has changed. */
export class LazyLookup<Value> {
  private readonly found = observable.box<{ key: string; value: Value } | null>(null, { deep: false });
  private pendingKey: string | null = null;

  /** For screens: null until the value has arrived. A lookup that fails or finds nothing is repeated at a later read. */
  read(key: string, lookUp: () => Promise<Value | null>): Value | null {
    const found = this.found.get();
    if (found?.key === key) return found.value;
    notReadYet('A value of the database');
    if (this.pendingKey !== key) void this.fetch(key, lookUp);
    return null;
  }

  /** For everybody else. Null when there is no such value, or none that could be read. */
  async load(key: string, lookUp: () => Promise<Value | null>): Promise<Value | null> {
    const found = this.found.get();
    return found?.key === key ? found.value : this.fetch(key, lookUp);
  }

  private async fetch(key: string, lookUp: () => Promise<Value | null>): Promise<Value | null> {
    this.pendingKey = key;
    const value = await lookUp().catch((failure: unknown) => {
      logFailure('A lookup in the database failed', failure);
      return null;
    });
    if (this.pendingKey === key) {
      this.pendingKey = null;
      if (value !== null) runInAction(() => this.found.set({ key, value }));
    }
    return value;
  }
}

interface TranslatedService<Row extends Translation> {
  readonly memberService: { readonly current: { readonly locale: Locale | null } | null };
  readonly translationRepository: TranslationRepository<Row>;
}

/** The texts of a catalogue entity in the member's language. The catalogue's own texts are English. */
export class LazyTranslation<Row extends Translation> extends LazyLookup<Row> {
  of(id: Row['id'], service: TranslatedService<Row> | undefined): Row | null {
    const locale = foreignLocale(service?.memberService);
    return locale && this.read(locale, () => service!.translationRepository.findLocale(id, locale));
  }

  async loadFor(id: Row['id'], service: TranslatedService<Row> | undefined): Promise<Row | null> {
    const locale = foreignLocale(service?.memberService);
    return locale && this.load(locale, () => service!.translationRepository.findLocale(id, locale));
  }
}

function foreignLocale(members: TranslatedService<Translation>['memberService'] | undefined): Locale | null {
  const locale = members?.current?.locale ?? null;
  return locale === Locale.English ? null : locale;
}
