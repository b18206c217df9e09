/*
 * Shows the settings panel, with the outcome of the last save above the rows. The rows hand their
 * saves to runFormSubmitFn, whose state is copied into outcome once it is no longer submitting. A
 * new language takes a detour: unless it is English, a confirmation replaces the whole panel until
 * the rider cancels or the change has ended.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { FormNotification } from '@app/components/forms/FormNotification';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { ConfirmationScreen } from '@app/components/overlay/ConfirmationScreen';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { Locale } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { OVERLAY } from '@app/navigation/BackHandlerService';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { SettingsPanelBody } from './SettingsPanelBody';
import { SettingsViewModel } from './SettingsViewModel';

/** There is no button to save: each row saves by itself. */
export const SettingsPanel = observer(function SettingsPanel() {
  useSendScreenViewEvent('settings');
  const { viewModel } = useViewModel(SettingsViewModel);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // Not null while the confirmation is open, and then the language that it asks about.
  const [pendingLanguage, setPendingLanguage] = useState<Locale | null>(null);
  const [hasChangedLanguage, setHasChangedLanguage] = useState(false);
  const askNoMore = () => setPendingLanguage(null);
  useBackWhileOpen(OVERLAY, pendingLanguage !== null, askNoMore);

  // The last outcome stays during the next save, or the rows would jump under the rider's finger.
  const [outcome, setOutcome] = useState(sidePanelState);
  // Setting state during a render makes React render again at once. The comparison with outcome
  // ends this, since both are the same object the second time.
  if (sidePanelState !== outcome && sidePanelState.submissionStatus !== 'submitting') setOutcome(sidePanelState);

  // The success message is set inside the submitted function, so a failed update does not reach
  // it.
  const changeLanguage = async (locale: Locale) => {
    await runFormSubmitFn(async () => {
      await viewModel.updateMemberLanguage(locale);
      setHasChangedLanguage(true);
    });
    // The rider may have cancelled and picked another language during the request. That newer
    // question stays open, because only the language that was just handled is cleared.
    setPendingLanguage((pending) => (pending === locale ? null : pending));
  };
  // Picking the current language does nothing. Any other choice first removes the success message
  // of an earlier change.
  const selectLanguage = (locale: Locale) => {
    if (locale === viewModel.locale) return;
    setHasChangedLanguage(false);
    if (locale === Locale.English) void changeLanguage(locale);
    else setPendingLanguage(locale);
  };

  // This return has to stay below the hooks, which React needs in the same order on each render.
  if (pendingLanguage) {
    return (
      <ConfirmationScreen
        title={tStr('Change Language?')}
        text={tStr('This may take a few moments.')}
        onCancel={askNoMore}
        onConfirm={() => void changeLanguage(pendingLanguage)}
      />
    );
  }
  return (
    <BasicSidePanel
      scroll
      title={tStr('Settings')}
      headerChildren={
        (outcome.error || hasChangedLanguage) && (
          <>
            {outcome.error && <FormNotification type="error" text={outcome.error} />}
            {hasChangedLanguage && <FormNotification type="success" text={tStr('Language successfully changed!')} />}
          </>
        )
      }
    >
      <SettingsPanelBody
        viewModel={viewModel}
        submit={(save) => void runFormSubmitFn(save)}
        onSelectLanguage={selectLanguage}
      />
    </BasicSidePanel>
  );
});
