/*
 * Turns the option trees of the web service into the options stored on this device. Only ids and
 * dates are read from a tree; the text, kind and parent come from the stored rows. Each option is
 * created with the service itself, through which it finds its parent and translation when first
 * asked. The same trees also tell the synchronisation which rows are outdated.
 */
import { inject } from '@app/core/container/inject';
import type { SurveyWorkoutType } from '@app/core/enumerations';
import { traverse } from '@app/core/tools/collections';
import { SurveyOptionRepository, SurveyOptionTranslationRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import { lazyEntity } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { surveyOptionTable, type surveyOptionTranslationTable } from '@app/data/tables/surveyTables';
import moment from 'moment-timezone';
import { LazyTranslation } from '../entities/LazyLookup';
import { observableRow } from '../entities/observableRow';
import { MemberService } from '../member/MemberService';
import type { RowStub } from '../sync/ISyncService';
import { type SurveyOptionStub, SurveyResponseEndpoint } from './surveyEndpoints';

type Row = RowOf<typeof surveyOptionTable>;
type SurveyOptionTranslation = RowOf<typeof surveyOptionTranslationTable>;

/** An answer that a survey offers. One with children leads to a second question. */
export class SurveyOption extends observableRow(surveyOptionTable) {
  private readonly translations = new LazyTranslation<SurveyOptionTranslation>();

  /**
   * Narrows the inherited type only. A plain field here could be initialised after `super` and
   * wipe the service that was just passed in.
   */
  declare readonly service?: SurveyOptionService;

  constructor(row: Partial<Row>, service?: SurveyOptionService) {
    super(row, {}, service);
  }

  /**
   * Also null while the parent is still loading, so `parentId` is what tells a top-level option
   * from a reason.
   */
  get lazyParent(): SurveyOption | null {
    return lazyEntity(this.service, this.parentId);
  }

  get translation(): SurveyOptionTranslation | null {
    return this.translations.of(this.id, this.service);
  }

  get displayText(): string {
    return this.translation?.text ?? this.text ?? '';
  }
}

/**
 * Puts parents and children in one list: an option 1 with children 2 and 3 yields three stubs.
 * Missing or null `children` mark a leaf.
 */
export function flattenStubs(trees: readonly SurveyOptionStub[]): SurveyOptionStub[] {
  return trees.flatMap((tree) => [...traverse(tree, ({ children }) => children ?? [])]);
}

/** The web service says which options fit a ride; their texts come with the synchronisation. */
export class SurveyOptionService extends DomainService<SurveyOption, Row> {
  static readonly singleton = true;

  constructor(
    repository = inject(SurveyOptionRepository),
    readonly memberService = inject(MemberService),
    readonly translationRepository = inject(SurveyOptionTranslationRepository),
    private readonly endpoint = inject(SurveyResponseEndpoint),
  ) {
    super(repository);
  }

  /** Empty when the web service cannot be reached. */
  async fetchSurveyOptions(rideId: string): Promise<SurveyOption[]> {
    return this.getFromStubs(await this.endpoint.getOptions(rideId));
  }

  getFromStubs(trees: readonly SurveyOptionStub[]): Promise<SurveyOption[]> {
    return this.batchGetByIds(flattenStubs(trees).map(({ id }) => id));
  }

  getOption(id: number): Promise<SurveyOption | null> {
    return this.get(id);
  }

  /**
   * Reads what the device has stored and does not ask the web service, so it also works offline.
   */
  getSurveyOptionsByWorkoutType(type: SurveyWorkoutType): Promise<SurveyOption[]> {
    return this.fetchEntities({ filter: { type } });
  }

  /** The options that this device lacks or holds in an older version. */
  async getSyncableStubs(trees: readonly SurveyOptionStub[] | null | undefined): Promise<RowStub[]> {
    // Loads the stored rows into `entities`, which the filter below consults. Without this, an
    // option on the disk but not in memory would pass for a missing one.
    await this.getFromStubs(trees ?? []);
    // Dates are compared by whole seconds: a stored 10:00:05.2 is not older than a served
    // 10:00:05.9, but is older than 10:00:06. An option that is not held compares as undefined and
    // is therefore included.
    return flattenStubs(trees ?? [])
      .map(({ id, updated }) => ({ id, updated: moment.utc(updated) }))
      .filter(({ id, updated }) => this.entities.get(id)?.updated.isBefore(updated, 'second') ?? true);
  }

  createDomainEntity(row: Row): SurveyOption {
    return new SurveyOption(row, this);
  }
}

export const ISurveyOptionServiceType = SurveyOptionService;
