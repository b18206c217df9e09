// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { SurveyOptionKind as Kind } from '@app/core/enumerations';
import type { SurveyOption } from '@app/domain/surveys/SurveyOptionService';
import { SurveyQuestion } from '@app/domain/surveys/SurveyQuestion';
import { backPress } from '@platform/back-press/BackPress';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, it } from 'vitest';
import type { SurveyFlow } from '../SurveyFlow';
import { DisplaySurveyOption } from './DisplaySurveyOption';

// Unmounts the rendered survey, so that its Back handling does not reach into a later test.
afterEach(cleanup);

const option = (id: number, kind: Kind, displayText: string, parentId: number | null = null) =>
  ({ id, kind, displayText, parentId }) as SurveyOption;

class Question extends SurveyQuestion {
  constructor() {
    super();
    // The second option names the first as its parent, so choosing "Too hard" leads to a further
    // page that offers "Another reason".
    this.options = [option(1, Kind.DidNotPass, 'Too hard'), option(2, Kind.Other, 'Another reason', 1)];
  }
}

it('Back leads one page back while the survey has one, and is left to the screen beneath after that', async () => {
  const { container } = await openDeviceAlone();
  const survey = new Question();
  const flow = { survey, ride: { controller: { rideGuid: null } }, hasSaveFailed: false } as unknown as SurveyFlow;
  render(<ContainerProvider container={container}>{() => <DisplaySurveyOption flow={flow} />}</ContainerProvider>);
  // A press can turn the page, so it runs inside act, and void drops the boolean that press
  // returns.
  const back = () => act(() => void backPress.press());

  fireEvent.click(screen.getByRole('radio', { name: /Too hard/ }));
  fireEvent.click(screen.getByRole('radio', { name: 'Another reason' }));
  expect(survey.otherSelected).toBe(true);
  // Two answers have led two pages deep, so two presses are needed to return to the first page.
  back();
  await screen.findByRole('radio', { name: 'Another reason' });
  back();
  await screen.findByRole('radio', { name: /Too hard/ });
  // This press skips the back helper because its result matters here: false means that the survey
  // did not take the press.
  expect(backPress.press()).toBe(false);
});
