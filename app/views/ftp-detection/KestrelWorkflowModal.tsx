import { ModalService } from '@app/components/modal/ModalService';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { KestrelWorkflowSteps } from '@app/slots/ftpDetection';
import { reaction } from 'mobx';
import { useEffect } from 'react';

/** Keeps the workflow's modal open for as long as the workflow runs. Mounted once. */
export function KestrelWorkflowModal() {
  const orchestrator = useContainer(KestrelWorkflowOrchestrator);
  const modals = useContainer(ModalService);
  useEffect(() => followWorkflow(orchestrator, modals), [orchestrator, modals]);
  return null;
}

function followWorkflow(orchestrator: KestrelWorkflowOrchestrator, modals: ModalService): () => void {
  const isShown = () => modals.isOpen && modals.component === KestrelWorkflowSteps;
  const stops = [
    reaction(
      () => orchestrator.request,
      (request) => {
        if (request) {
          const config = { fullscreen: true, style: { backgroundColor: colors.grey1 } };
          modals.open({
            component: KestrelWorkflowSteps,
            props: { title: tStr('Kestrel Detection'), request },
            config,
          });
        } else if (isShown()) modals.close();
      },
    ),
    // The modal can also be closed by Back, by a failure in it, or by another modal.
    reaction(isShown, (shown) => shown || orchestrator.quit()),
  ];
  return () => stops.forEach((stop) => stop());
}
