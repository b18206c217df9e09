/*
 * Gives the survey its footer, with back or cancel on one side and save on the other. The editor
 * owns the selection and does the saving; this component tracks the progress and calls onDone
 * after a successful save or a cancel, upon which the panel returns to the results.
 */
import { useClick } from '@app/components/analytics/useClick';
import { BannerService } from '@app/components/banners/BannerService';
import { Footer } from '@app/components/side-panel/blocks/Footer';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { SurveyEditor } from '@app/slots/rides';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';

export interface SurveyFooterProps {
  readonly editor: SurveyEditor;
  /** Called when the answer is saved or the change is cancelled. */
  readonly onDone: () => void;
}

export const SurveyFooter = observer(function SurveyFooter({ editor, onDone }: SurveyFooterProps) {
  const click = useClick();
  const banners = useContainer(BannerService);
  const settings = useContainer(IMemberSettingServiceType);
  const plans = useContainer(CustomPlansService);
  const [isSaving, setIsSaving] = useState(false);

  // Back moves within the editor and leaves the survey open, so it does not call onDone.
  const back = click('back', () => editor.handleBackPress());
  const cancel = click('cancel', () => {
    editor.cancelSurveySelection();
    onDone();
  });
  const save = async () => {
    setIsSaving(true);
    try {
      // On false the survey stays open with its selection, and the finally block still ends the
      // submitting state.
      if (!(await editor.saveSurveySelection())) return;
      // Comes after the save, so an answer that was not stored does not mark the plans for
      // adaptation. Members without a current or future plan are skipped.
      if (plans.hasCurrentOrFuturePlans)
        await settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, true, { sync: true });
      onDone();
    } catch (failure) {
      logFailure('The survey answer was not saved', failure);
      banners.calendar.show(tStr('Failed to save.'), true);
    } finally {
      setIsSaving(false);
    }
  };

  // A change alone is not enough: if it leaves no answer selected, there is nothing to save.
  const isDisabled = !editor.didSurveyOptionsChange || !editor.answer;
  return (
    <Footer
      panelType="primary"
      submissionStatus={isSaving ? 'submitting' : 'none'}
      footer={{
        type: 'custom-and-success',
        button1: editor.showBackButton()
          ? { text: tStr('Back'), onPress: back }
          : { text: tStr('Cancel'), onPress: cancel },
        button2: { text: tStr('Save'), onPress: click('save', save), props: { isDisabled } },
      }}
    />
  );
});
