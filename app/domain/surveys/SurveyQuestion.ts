import { SurveyOptionKind, type SurveyWorkoutType } from '@app/core/enumerations';
import { action, makeObservable, observable, observableRef } from 'mobx';
import type { SurveyOption } from './SurveyOptionService';

export function orderSurvey<Option extends Pick<SurveyOption, 'kind'>>(options: readonly Option[]): Option[] {
  return options.toSorted((one, other) => one.kind - other.kind);
}

export const isChildOption = ({ parentId }: Pick<SurveyOption, 'parentId'>) => parentId !== null;
/** Whether the option is the parent of every one of the list. */
export const isParentOptionOf = (
  { id }: Pick<SurveyOption, 'id'>,
  options: readonly Pick<SurveyOption, 'parentId'>[],
) => options.every(({ parentId }) => parentId === id);
export const isParentOption = (option: Pick<SurveyOption, 'parentId'>) => !isChildOption(option);

/** Where a rider stands in the options of a survey, after a ride or in its details. Observable. */
export abstract class SurveyQuestion {
  surveyWorkoutType: SurveyWorkoutType | null = null;
  /** What the rider has picked, and may not have saved yet. */
  tempSelectedSurveyOption: SurveyOption | null = null;
  tempOtherText: string | null = null;
  /** The option whose children are listed or were chosen from. */
  parentSurveyId: number | null = null;
  showChildSurvey = false;
  /** The field for the rider's own words is open. */
  otherSelected = false;

  protected options: readonly SurveyOption[] = [];

  constructor() {
    makeObservable<this, 'options'>(this, {
      surveyWorkoutType: observable,
      tempSelectedSurveyOption: observableRef,
      tempOtherText: observable,
      parentSurveyId: observable,
      showChildSurvey: observable,
      otherSelected: observable,
      options: observableRef,
      press: action,
      handleBackPress: action,
      setTempOtherText: action,
    });
  }

  get surveyOptions(): SurveyOption[] {
    return orderSurvey(this.options.filter(isParentOption));
  }

  get surveyChildOptions(): SurveyOption[] {
    return orderSurvey(this.options.filter(isChildOption));
  }

  get listedOptions(): SurveyOption[] {
    if (!this.showChildSurvey) return this.surveyOptions;
    return this.surveyChildOptions.filter(({ parentId }) => parentId === this.parentSurveyId);
  }

  /** What can be sent: while the reasons for an option are listed, only one of them. */
  get answer(): SurveyOption | null {
    const picked = this.tempSelectedSurveyOption;
    return this.showChildSurvey && picked?.parentId !== this.parentSurveyId ? null : picked;
  }

  hasChildren({ id }: SurveyOption): boolean {
    return this.options.some(({ parentId }) => parentId === id);
  }

  press(option: SurveyOption): void {
    if (this.hasChildren(option)) return this.openChildrenOf(option);
    this.tempSelectedSurveyOption = option;
    this.parentSurveyId = option.parentId;
    this.otherSelected = option.kind === SurveyOptionKind.Other;
  }

  showBackButton(): boolean {
    return this.otherSelected || this.showChildSurvey;
  }

  handleBackPress(): void {
    if (this.otherSelected) this.otherSelected = false;
    else this.showChildSurvey = false;
  }

  setTempOtherText(text: string): void {
    this.tempOtherText = text;
  }

  protected openChildrenOf(parent: SurveyOption): void {
    this.parentSurveyId = parent.id;
    this.showChildSurvey = true;
  }

  /** Words that were typed under "Other" do not belong to an option that was picked afterwards. */
  protected get textToSave(): string | null {
    return (this.tempSelectedSurveyOption?.kind === SurveyOptionKind.Other && this.tempOtherText) || null;
  }
}
