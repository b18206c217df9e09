import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { ErrorBoundary } from '../failures/ErrorBoundary';
import { Layer } from '../layers/Layer';
import { keyOf, layerLabel } from '../layers/layerIdentity';
import { LayerLevel } from '../layers/layerStack';
import { Modal } from './Modal';
import { ModalService } from './ModalService';

/** Draws the modal of the service. Mounted once. */
export const ModalContainer = observer(function ModalContainer() {
  const { component: Content, props, config, isOpen, close } = useContainer(ModalService);
  if (!isOpen) return null;
  const { onBack, ...options } = config;
  // A caller that awaits the modal's answer sees this as a press of the back button.
  const giveUp = () => {
    close();
    onBack?.();
  };
  return (
    <Layer level={LayerLevel.Modal} label={layerLabel(props)} content={config}>
      <Modal {...options}>
        <ErrorBoundary key={keyOf(config)} onClose={giveUp}>
          {Content && <Content {...props} />}
        </ErrorBoundary>
      </Modal>
    </Layer>
  );
});
