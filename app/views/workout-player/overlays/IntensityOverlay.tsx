/*
 * Shows the intensity of the ride between two buttons that change it, over the lower band of the
 * player. The intensity control on the view model holds the value and the open state, and a press
 * goes back to it through its step function.
 */
import { Stepper } from '@app/components/inputs/Stepper';
import { useLayer } from '@app/components/layers/useLayer';
import { Heading } from '@app/components/text/Heading';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import { Overlay, softShadow } from './Overlay';

export const IntensityOverlay = observer(function IntensityOverlay({ viewModel }: PlayerProps) {
  // The number shown is the pending one, so 105 reads as "105%". The step function is passed on
  // without its object and has to be bound.
  const { isIntensityOverlayOpen, pending: intensity, step } = viewModel.intensity;
  const value = useRef<View>(null);
  // Called before the early return to keep the order of hooks. The value can take the focus from
  // code, though its tabIndex of -1 keeps it out of the tab order.
  useLayer(value, isIntensityOverlayOpen);
  if (!isIntensityOverlayOpen) return null;
  return (
    <Overlay style={[bandsOf(viewModel).lower, styles.layer]}>
      <Stepper settingLabel={tStr('intensity')} buttonSize={isTablet ? 48 : 36} onValueChange={step}>
        <View
          ref={value}
          tabIndex={-1}
          role="status"
          aria-label={tStr({ id: 'current intensity {intensity}%', values: { intensity } })}
          style={styles.value}
        >
          <Heading
            role="presentation"
            level="1"
            color="white"
            text={`${intensity}%`}
            allowFontScaling={false}
            style={softShadow}
          />
        </View>
      </Stepper>
    </Overlay>
  );
});

const styles = StyleSheet.create({
  // An instruction may lie beneath.
  layer: { backdropFilter: 'blur(4px)' },
  // The width is fixed, so that the buttons stay under the thumb when the number of digits changes.
  value: { width: isTablet ? 260 : 168, alignItems: 'center' },
});
