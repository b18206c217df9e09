/*
 * Offers entry points and dialogs for detection that can be placed in other screens. The call to
 * action and the reminder both lead into the workflow through initKestrelWorkflow, each naming
 * where the rider came from. The two remaining dialogs start no workflow: one passes its buttons
 * on to the caller's actions, the other shows a detected FTP. Services are taken from the
 * container during render, so these components need a container provider above them.
 */
import { UrlService } from '@app/api/UrlService';
import LinkText from '@app/components/buttons/LinkText';
import { BasicModal, ModalMessage } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import type { EnableKestrelModalProps } from '@app/slots/ftpDetection';
import type { KestrelCta as KestrelCtaSlot } from '@app/slots/workouts';
import { FtpFigure } from '@app/widgets/ftp-detection/ftpFigures';
import { KestrelCtaBar } from '@app/widgets/ftp-detection/KestrelCtaBar';
import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { DetectionAvailable } from './DetectionAvailable';

// What other features show of FTP detection outside its workflow.

export function KestrelCta({ testType, source, test }: ComponentProps<typeof KestrelCtaSlot>) {
  const orchestrator = useContainer(KestrelWorkflowOrchestrator);
  const panels = useContainer(SidePanelService);
  // Starts the workflow first and clears the panels second. A test without an activityId has no
  // planned entry to replace, so its panels stay open.
  const start = () => {
    orchestrator.initKestrelWorkflow(source, test);
    // The details would go on showing a planned test that has been replaced.
    if (test.activityId) panels.closeAll();
  };
  return <KestrelCtaBar testType={testType} onPress={start} />;
}

export function KestrelReminder({ close }: { readonly close: () => void }) {
  // The source is the fixed word 'reminder', and no test is passed along. The close callback
  // serves both the modal's own closing and the button that delays.
  const orchestrator = useContainer(KestrelWorkflowOrchestrator);
  return (
    <BasicModal removePadding onClose={close}>
      <View style={styles.reminder}>
        <DetectionAvailable onShowFtp={() => orchestrator.initKestrelWorkflow('reminder')} onDelay={close} />
      </View>
    </BasicModal>
  );
}

/**
 * Changes no setting by itself. Both buttons run just what the caller passes in, so the caller has
 * to do the enabling and the closing.
 */
export const EnableKestrelModal = observer(function EnableKestrelModal(props: EnableKestrelModalProps) {
  const urls = useContainer(UrlService);
  return (
    <BasicModal
      title={tStr('Kestrel Detection Will Be Enabled in Your Account Settings')}
      secondaryLabel={tStr('No Thanks')}
      onSecondary={props.secondaryAction}
      primaryLabel={tStr('Got It!')}
      onPrimary={props.primaryAction}
    >
      <View style={styles.texts}>
        <ModalMessage
          text={tStr(
            'Kestrel Detection finds your FTP in the training that you already do, and lets you know when it is time for a new one.',
          )}
        />
        <ModalMessage text={tStr('You can switch it off again in your settings at any time.')} />
        <LinkText hasUnderline text={tStr('Learn More')} url={urls.kestrelUrl()} />
      </View>
    </BasicModal>
  );
});

export const OnboardingKestrel = observer(function OnboardingKestrel({
  detectedFtp,
}: {
  /**
   * Used twice, in the figure and in the label of the primary button, so both show the same
   * number.
   */
  readonly detectedFtp: number;
}) {
  const { close } = useContainer(ModalService);
  return (
    <BasicModal
      secondaryLabel={tStr('No Thanks')}
      onSecondary={close}
      primaryLabel={tStr({ id: 'Accept FTP ({0})', values: { 0: detectedFtp } })}
      onPrimary={close}
    >
      <FtpFigure caption={tStr('Detected FTP')} ftp={detectedFtp} />
    </BasicModal>
  );
});

const styles = StyleSheet.create({
  reminder: { padding: 8, paddingTop: 24 },
  texts: { alignItems: 'center', gap: 16 },
});
