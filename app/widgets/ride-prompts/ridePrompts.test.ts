/*
 * Runs both prompt adapters against real modal and sheet services, and compares the reveal's
 * schedule with fixed numbers.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { ModalService } from '@app/components/modal/ModalService';
import { PromptModal } from '@app/player/prompts/PromptModal';
import { expect, test, vi } from 'vitest';
import { scheduleNewFtpReveal } from './newFtpReveal';
import { WorkoutControllerBottomSheetServiceAdapter, WorkoutControllerModalServiceAdapter } from './promptAdapters';

test('Back closes a question, but not the result of a test', () => {
  const modals = new ModalService();
  const prompts = new PromptModal(new WorkoutControllerModalServiceAdapter(modals));
  prompts.ask({ title: 'Title', text: 'Text', primaryActionText: 'Yes' });
  expect(modals.props).toMatchObject({ title: 'Title', message: 'Text', primaryLabel: 'Yes' });
  modals.onBack();
  expect(modals.isOpen).toBe(false);

  // The same press of Back that closed the question above must leave this modal open.
  prompts.revealNewFtp({ currentFtp: 200, suggestedFtp: 210, acceptNewFtp: vi.fn(), rejectNewFtp: vi.fn() });
  modals.onBack();
  expect(modals.config).toMatchObject({ isOpen: true, fullscreen: true });
});

test.each([
  ['its button', 'triggerPrimaryAction', ['primary']],
  ['a press outside', 'triggerOnPressOutside', ['secondary']],
  ['Back', 'close', ['secondary']],
] as const)('the no-power sheet gives one answer when it is left by %s', (_, leave, expected) => {
  const sheets = new BottomSheetService({ publish: vi.fn() });
  const adapter = new WorkoutControllerBottomSheetServiceAdapter(sheets);
  const answers: string[] = [];
  // Each answer closes the adapter before it is recorded, so a watcher that outlived the close
  // would push a second name and break the comparison.
  const answer = (name: string) => () => {
    adapter.close();
    answers.push(name);
  };
  adapter.open({ primaryAction: answer('primary'), secondaryAction: answer('secondary') });
  sheets[leave]();
  // One comparison covers the single answer, the closed sheet and the removal of the registered
  // actions.
  expect([answers, sheets.isOpen, sheets.componentActions]).toEqual([expected, false, {}]);
});

test('the reveal makes time for confetti only when the FTP has risen', () => {
  // The count-up begins at 500 + 250 = 750, so confetti falls at 750 + 2480 = 3230, the line at
  // 5030 and the buttons at 6230.
  expect(scheduleNewFtpReveal(200, 210)).toMatchObject({ confetti: 3230, changeLine: 5030, buttons: 6230 });
  // An equal FTP is no rise: the line follows the count-up directly, at 750 + 1800 = 2550.
  expect(scheduleNewFtpReveal(200, 200)).toMatchObject({ confetti: null, changeLine: 2550, buttons: 3750 });
});
