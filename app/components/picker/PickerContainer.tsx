/*
 * Connects PickerService to the screen. As an observer it renders again when the service opens or
 * closes, and it puts the requested component into a layer, a Picker and an error boundary that
 * can close the picker.
 */
import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { ErrorBoundary } from '../failures/ErrorBoundary';
import { Layer } from '../layers/Layer';
import { keyOf, layerLabel } from '../layers/layerIdentity';
import { Picker, pickerLevel } from './Picker';
import { PickerService } from './PickerService';

/** Draws the picker of the service. Mounted once. */
export const PickerContainer = observer(function PickerContainer() {
  // `close` works without its object because the service binds its methods.
  const { component: Content, componentProps, config, isOpen, close } = useContainer(PickerService);
  if (!isOpen) return null;
  // Also the layer's key, so a change of level mounts a new layer.
  const level = pickerLevel(config.alwaysOnTop);
  return (
    <Layer key={level} level={level} label={layerLabel(config)} content={config}>
      <Picker isOpen {...config}>
        <ErrorBoundary key={keyOf(config)} onClose={close}>
          {Content && <Content {...componentProps} />}
        </ErrorBoundary>
      </Picker>
    </Layer>
  );
});
