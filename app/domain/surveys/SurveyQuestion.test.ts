/*
 * Follows one rider who changes their mind twice, and checks which pick could be sent after each
 * press.
 */
import { SurveyOptionKind as Kind } from '@app/core/enumerations';
import { expect, it } from 'vitest';
import type { SurveyOption } from './SurveyOptionService';
import { isParentOptionOf, SurveyQuestion } from './SurveyQuestion';

it('sends no earlier pick while the reasons for another option are listed', () => {
  // Holds just the fields that the question reads; the cast covers the rest.
  const option = (id: number, kind: Kind, parentId: number | null = null) => ({ id, kind, parentId }) as SurveyOption;
  const [hard, didNotPass] = [option(1, Kind.Hard), option(2, Kind.DidNotPass)];
  const sleep = option(3, Kind.Sleep, didNotPass.id);
  // The base class is abstract and its `options` are protected, so a subclass has to fill them.
  class Question extends SurveyQuestion {
    constructor() {
      super();
      this.options = [hard, didNotPass, sleep];
    }
  }
  const question = new Question();
  question.press(hard);
  question.press(didNotPass);
  expect(question.answer).toBeNull();
  expect([didNotPass, hard].map((parent) => isParentOptionOf(parent, question.listedOptions))).toEqual([true, false]);
  question.press(sleep);
  expect(question.answer).toBe(sleep);
  question.handleBackPress();
  question.press(hard);
  expect(question.answer).toBe(hard);
});
