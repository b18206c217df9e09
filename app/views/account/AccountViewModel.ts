import { INoticeServiceType } from '@app/api/INoticeService';
import { OnlineService } from '@app/api/OnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import { explainFailure } from '@app/components/failures/explainFailure';
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource, GenderId } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { lbsToKg } from '@app/core/units/conversions';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { DbContext } from '@app/data/context/DbContext';
import { type DbMember, genderTable, genderTranslationTable } from '@app/data/tables/memberTables';
import type { BirthDate } from '@app/domain/member/biometricRules';
import { fitnessMetricsOf } from '@app/domain/member/fitnessMetrics';
import type { Member } from '@app/domain/member/Member';
import { MemberService } from '@app/domain/member/MemberService';
import { TimeZoneService } from '@app/domain/member/TimeZoneService';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { autorun, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import { AccountForm } from './AccountForm';
import { SavedMarks } from './SavedMarks';

/** The fields that are saved when the rider leaves them, without a question. */
const TYPED_FIELDS = ['weight', 'firstName', 'lastName'] as const;

type TypedField = (typeof TYPED_FIELDS)[number];
type PickedField = 'isPrivate' | 'tzdbIdentifier' | 'isMCT';
export type AccountField =
  | TypedField
  | PickedField
  | 'ftp'
  | 'genderId'
  | 'genderCustomText'
  | 'dateOfBirth'
  | 'isMetric';

const partsOf = (field: AccountField) =>
  field === 'dateOfBirth' ? (['birthYear', 'birthMonth', 'birthDay'] as const) : ([field] as const);

/**
 * Edits the member's profile. There is no save button: each field is saved by itself, so a field that is wrong, half
 * typed or not confirmed is never saved along with another one. Observable.
 */
export class AccountViewModel {
  readonly form = new AccountForm();
  genders: readonly { readonly id: GenderId; readonly name: string }[] = [];

  private readonly marks = new SavedMarks<AccountField>();
  private isSavingFtp = false;
  private readonly watchers: (() => void)[];

  constructor(
    readonly timezoneService = inject(TimeZoneService),
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly online = inject(OnlineService),
    changes = inject(EntityChangeManager),
    private readonly db = inject(DbContext),
    private readonly plans = inject(CustomPlansService),
    private readonly notices = inject(INoticeServiceType),
    private readonly banners = inject(BannerService),
    private readonly logger = inject(TaggedLogger, 'AccountViewModel'),
  ) {
    makeObservable(this, { genders: observableRef });
    this.watchers = [
      autorun(() => this.form.load(this.member, settings.value(MemberSettingKey.GenderCustomText))),
      reaction(
        () => online.isOnline,
        (isOnline) => isOnline && void timezoneService.initialize(),
        { fireImmediately: true },
      ),
      // On a new device the screen can open before the first synchronisation has brought the genders or their names.
      ...[genderTable, genderTranslationTable].map(({ tableName }) =>
        changes.addEntitiesSavedListener(tableName, () => this.inBackground(this.init())),
      ),
    ];
  }

  get member(): Member {
    return this.members.loggedInMember;
  }

  get isOnline(): boolean {
    return this.online.isOnline;
  }

  /** False while a confirmed one is being saved: the second tap of two would bring the question back. */
  get hasUnconfirmedFtp(): boolean {
    return this.form.ftp !== this.member.ftp && !this.isSavingFtp;
  }

  /** In watts, with two decimals. */
  get ftpPerKg(): number {
    return fitnessMetricsOf(this.member).wattsPerKg;
  }

  async init(): Promise<void> {
    const genders = await this.db.genders.query().toArrayAsync();
    runInAction(() => (this.genders = genders));
  }

  /** Saves the field that has the focus, because Back closes the screen before the rider has left the field. */
  dispose(): void {
    for (const field of TYPED_FIELDS) void this.leave(field);
    if (this.form.dirtyKeys.includes('genderCustomText')) void this.leaveGenderIdentity();
    for (const stop of this.watchers) stop();
  }

  /** True for three seconds after the field was saved. */
  isSaved(field: AccountField): boolean {
    return this.marks.has(field);
  }

  /** Gives a field what is stored, and answers whether the rider had changed it. */
  takeBack(field: AccountField): boolean {
    const changed = partsOf(field).filter((part) => this.form.dirtyKeys.includes(part));
    for (const part of changed) this.form.restore(part);
    return changed.length > 0;
  }

  async leave(field: TypedField): Promise<void> {
    const { form } = this;
    if (!form.dirtyKeys.includes(field)) return void (await form.validateForm());
    if (field !== 'weight') return void (await this.save([field], { [field]: form[field] }));
    const weightKg = this.member.isMetric ? form.weight : lbsToKg(form.weight);
    if (await this.save(['weight'], { weightKg, weightUpdated: utcNow() })) this.tellIfOffline('Weight');
  }

  async confirmFtp(): Promise<void> {
    const changes = { ftp: this.form.ftp, ftpUpdated: utcNow(), ftpSource: FitnessThresholdSource.ManualProfile };
    this.isSavingFtp = true;
    const isSaved = await this.save(['ftp'], changes).finally(() => (this.isSavingFtp = false));
    if (!isSaved) return;
    this.tellIfOffline('FTP');
    if (this.plans.hasCurrentOrFuturePlans)
      this.inBackground(this.settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, true));
  }

  cancelFtp(): void {
    this.form.updateModel('ftp', this.member.ftp);
    void this.form.validateForm();
  }

  async pick<Field extends PickedField>(field: Field, value: AccountForm[Field]): Promise<void> {
    this.form.updateModel(field, value);
    if (field === 'isMCT') this.marks.add(field);
    else await this.save([field], { [field]: value });
  }

  /** The weight stays as it is stored, and comes back in the other unit when the form is loaded again. */
  async pickUnits(isMetric: boolean): Promise<void> {
    if (isMetric === this.member.isMetric) return;
    this.form.updateModel('weight', fitnessMetricsOf(this.member).weight);
    await this.save(['isMetric'], { isMetric });
  }

  /** A gender in the rider's own words is saved once those are typed. */
  async pickGender(genderId: GenderId): Promise<void> {
    const { form } = this;
    if (form.genderId === GenderId.Custom && genderId !== GenderId.Custom) form.updateModel('genderCustomText', null);
    form.updateModel('genderId', genderId);
    if (genderId !== GenderId.Custom || form.genderCustomText) await this.saveGender();
  }

  async leaveGenderIdentity(): Promise<void> {
    const { form } = this;
    form.updateModel('genderCustomText', form.genderCustomText?.trim() || null);
    if (form.dirtyKeys.some((field) => field === 'genderId' || field === 'genderCustomText')) await this.saveGender();
    else await form.validateForm();
  }

  async pickBirthDate({ year, month, day }: BirthDate): Promise<void> {
    const { form } = this;
    form.updateModel('birthYear', year);
    form.updateModel('birthMonth', month);
    form.updateModel('birthDay', day);
    const { dateOfBirth } = form;
    if (dateOfBirth) await this.save(['dateOfBirth'], { dateOfBirth });
  }

  openOfflineModal(): void {
    this.notices.show({
      title: tStr('Internet Connection Required'),
      message: tStr('Internet access is needed to edit your account. Please connect to the internet and try again.'),
      primaryLabel: tStr('Got it!'),
    });
  }

  private tellIfOffline(field: 'FTP' | 'Weight'): void {
    if (this.isOnline) return;
    this.notices.show({
      title: tStr({ id: '{field} Synced Locally', values: { field } }),
      message: tStr('Please connect to the internet to reflect this change on the web and other apps.'),
      primaryLabel: tStr('Got it!'),
    });
  }

  private saveGender(): Promise<boolean> {
    return this.save(['genderId', 'genderCustomText'], { genderId: this.form.genderId });
  }

  /** Resolves with true as soon as this device holds the changes. The web service gets them afterwards. */
  private async save(fields: readonly AccountField[], changes: Partial<DbMember>): Promise<boolean> {
    const { form } = this;
    await form.validateForm();
    if (fields.some((field) => form.getErrors(field).length > 0)) return false;
    try {
      if (fields.includes('genderCustomText'))
        await this.settings.addOrUpdate(MemberSettingKey.GenderCustomText, form.genderCustomText);
      await this.members.updateWithCompositePromises(changes, {}, 'tzdbIdentifier' in changes).save;
    } catch (failure) {
      this.logger.log(`Saving ${fields.join(' and ')}:`, String(failure));
      this.banners.error.show(explainFailure(failure));
      // The screen shows what is stored.
      for (const field of fields.flatMap(partsOf)) form.restore(field);
      return false;
    }
    for (const field of fields) this.marks.add(field);
    return true;
  }

  private inBackground(work: Promise<unknown>): void {
    work.catch((failure: unknown) => this.logger.log('In the background:', String(failure)));
  }
}
