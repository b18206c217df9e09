import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { ErrorBoundary } from '../failures/ErrorBoundary';
import { Layer } from '../layers/Layer';
import { keyOf, layerLabel } from '../layers/layerIdentity';
import { LayerLevel } from '../layers/layerStack';
import { Picker, pickerZIndex } from './Picker';
import { PickerService } from './PickerService';

/** Draws the picker of the service. Mounted once. */
export const PickerContainer = observer(function PickerContainer() {
  const { component: Content, componentProps, config, isOpen, close } = useContainer(PickerService);
  if (!isOpen) return null;
  const { alwaysOnTop } = config;
  const level = alwaysOnTop ? LayerLevel.RaisedPicker : LayerLevel.Picker;
  return (
    <Layer
      key={level}
      level={level}
      label={layerLabel(config)}
      content={config}
      style={{ zIndex: pickerZIndex(alwaysOnTop) }}
    >
      <Picker isOpen {...config}>
        <ErrorBoundary key={keyOf(config)} onClose={close}>
          {Content && <Content {...componentProps} />}
        </ErrorBoundary>
      </Picker>
    </Layer>
  );
});
