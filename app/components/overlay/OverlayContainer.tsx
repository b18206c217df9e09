/*
 * Draws the component held by the overlay slot in a layer of its own, with a fade and an error
 * boundary that can close it. As an observer it renders again when the slot changes. During
 * closing the slot keeps its component while isOpen is already false, which gives the fade-out
 * something to show.
 */
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ErrorBoundary } from '../failures/ErrorBoundary';
import { Layer } from '../layers/Layer';
import { keyOf } from '../layers/layerIdentity';
import { LayerLevel } from '../layers/layerStack';
import { Modal } from '../modal/Modal';
import { transition, useHasArrived } from '../motion/transitions';
import { useOverlayContext } from './OverlayProvider';

/** Draws the overlay over everything else: on a phone it fills the screen, on a tablet it is a dialog. Mounted once. */
export const OverlayContainer = observer(function OverlayContainer() {
  // Taking close off the slot works because the slot binds its methods.
  const { Component, isOpen = false, label, close } = useOverlayContext();
  const hasArrived = useHasArrived(isOpen);
  if (!Component) return null;
  const content = (
    <ErrorBoundary key={keyOf(Component)} onClose={close}>
      <Component />
    </ErrorBoundary>
  );
  return (
    <Layer level={LayerLevel.Overlay} label={label} isOpen={isOpen} content={Component}>
      <View style={[styles.fill, fade, { opacity: hasArrived ? 1 : 0 }]}>
        {isTablet ? (
          <Modal isOpen animate={false}>
            {content}
          </Modal>
        ) : (
          content
        )}
      </View>
    </Layer>
  );
});

/**
 * Has to stay shorter than the slot's removal delay of 300 ms, or the overlay would vanish in the
 * middle of its fade.
 */
const fade = transition('opacity', 200);

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
