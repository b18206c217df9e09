/*
 * Lets the rider choose between automatic detection of FTP and ramp tests. A press on ramp tests
 * is reported at once, whereas a press on detection first goes through useAutomaticChoice, which
 * checks the rides, then the rider's setting, and may put a dialog in between. All these paths end
 * in the same callback, and the picker shows the mode that its parent passes back, so it holds no
 * choice of its own. The one state here is whether the check of the rides is running.
 */
import { UrlService } from '@app/api/UrlService';
import LinkText from '@app/components/buttons/LinkText';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { SingleOptionButton } from '@app/components/inputs/SingleOptionButton';
import { ModalService } from '@app/components/modal/ModalService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { FtpEvaluationMode } from '@app/core/enumerations';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { EnableKestrelModal } from '@app/slots/ftpDetection';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

const { Automatic, Testing } = FtpEvaluationMode;

export interface FtpEvaluationModePickerProps {
  /** Null shows as ramp tests. */
  readonly mode: FtpEvaluationMode | null;
  /**
   * Can come well after the press on detection, and with ramp tests as the result, since the check
   * of the rides and a dialog may lie between.
   */
  readonly onFtpEvaluationModeChanged: (mode: FtpEvaluationMode) => void;
  /** The editor of a block has a header of its own. */
  readonly parent: 'planEditor' | 'planBlock';
}

/** Automatic detection needs enough rides, and the rider's consent. Without either, ramp tests are chosen. */
function useAutomaticChoice(choose: (mode: FtpEvaluationMode) => void) {
  const workflow = useContainer(KestrelWorkflowOrchestrator);
  const settings = useContainer(IMemberSettingServiceType);
  const modals = useContainer(ModalService);
  const overlay = useOverlayContext();
  // True from the press until the check of the rides is done. Both options are disabled meanwhile,
  // so that no second press starts another check or makes a choice that the first would then
  // override.
  const [isChecking, setIsChecking] = useState(false);

  // The message has a single button, and ramp tests are chosen when it is pressed, not when the
  // message appears. Until then the mode stays as it was.
  const explainTooFewRides = () =>
    overlay.openConfirmation({
      title: tStr('Kestrel Detection Needs You to Complete a Few Workouts.'),
      text: tStr(
        "Kestrel Detection needs 10 completed indoor Velantor  workouts to begin detecting your fitness. Your plan will  include Ramp Tests to get you started, but once you've  completed enough workouts we'll ask you if you'd like to  remove future tests.",
      ),
      showCancelButton: false,
      confirmText: tStr('Got It!'),
      onConfirm: () => {
        choose(Testing);
        overlay.close();
      },
    });
  const askToEnable = () => {
    // Shared by both buttons of the dialog, so that either one reports a mode and closes it.
    const answer = (mode: FtpEvaluationMode) => {
      choose(mode);
      modals.close();
    };
    // Agreeing both stores the consent and chooses detection. The choice does not wait for the
    // setting to be saved; if saving fails, that goes to the log.
    const primaryAction = () => {
      logFailureOf(
        settings.addOrUpdate(MemberSettingKey.AutoKestrelDetection, true, { sync: true }),
        'FTP detection was not switched on',
      );
      answer(Automatic);
    };
    modals.open({ component: EnableKestrelModal, props: { primaryAction, secondaryAction: () => answer(Testing) } });
  };
  // The rides are checked before the consent, so a rider who has agreed earlier but has too few
  // rides still gets ramp tests. With enough rides, a stored consent leads straight to detection,
  // and the dialog opens only for a rider whose setting is off.
  const chooseAutomatic = async () => {
    setIsChecking(true);
    const hasEnoughRides = await workflow.hasSufficientRidesCheck();
    // The options come alive again before any dialog opens, so they are usable however the rider
    // deals with it.
    setIsChecking(false);
    if (!hasEnoughRides) explainTooFewRides();
    else if (settings.value(MemberSettingKey.AutoKestrelDetection)) choose(Automatic);
    else askToEnable();
  };
  return { isChecking, chooseAutomatic };
}

export function FtpEvaluationModePicker({ mode, onFtpEvaluationModeChanged, parent }: FtpEvaluationModePickerProps) {
  // The texts are looked up during render, so a change of language shows only if the component
  // renders again.
  useSubscribeToLanguageChanges();
  const urls = useContainer(UrlService);
  const { isChecking, chooseAutomatic } = useAutomaticChoice(onFtpEvaluationModeChanged);
  // Common to both options, so that they are disabled together.
  const option = { isSidePanel: true, disabled: isChecking };
  return (
    <View style={styles.column}>
      {parent !== 'planBlock' && (
        <>
          <Heading level="7" text={tStr('Fitness Assessments')} />
          <BodyText level="small">
            {tStr('Customize how your training plan assesses your FTP and tracks changes in your fitness.')}{' '}
            <LinkText
              isInline
              hasUnderline
              level="small"
              text={tStr('Learn More')}
              url={urls.fitnessAssessmentsUrl()}
            />
          </BodyText>
        </>
      )}
      <RadioGroup style={styles.column}>
        <SingleOptionButton
          {...option}
          text={tStr('Kestrel Detection')}
          isSelected={mode === Automatic}
          onPress={() => void chooseAutomatic()}
        >
          <BodyText level="micro" color="green1" text={` - ${tStr('Recommended')}`} />
        </SingleOptionButton>
        <SingleOptionButton
          {...option}
          text={tStr('Ramp Tests')}
          isSelected={mode !== Automatic}
          onPress={() => onFtpEvaluationModeChanged(Testing)}
        />
      </RadioGroup>
    </View>
  );
}

/**
 * One style serves the whole column and the group of options inside it, which keeps the spacing
 * even throughout.
 */
const styles = StyleSheet.create({
  column: { gap: 8 },
});
