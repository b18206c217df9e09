import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { Backdrop } from '../layers/Backdrop';
import { arrival } from '../motion/transitions';
import { UIStore } from '../screen-info/UIStore';
import { colors } from '../theme/colors';
import { MODAL_Z_INDEX } from '../theme/layoutConstants';

export const MODAL_WIDTH_DEFAULT = 400;
/** The share of its container that a modal may take. */
export const MODAL_MAX_HEIGHT_RATIO = 0.9;
const MIN_HEIGHT = 200;
const FADE = 200;

export interface ModalProps extends Omit<ViewProps, 'style'> {
  readonly isOpen?: boolean;
  /** By default the window's. */
  readonly containerWidth?: number;
  readonly containerHeight?: number;
  readonly fullscreen?: boolean;
  readonly onPressOutside?: () => void;
  readonly animate?: boolean;
  /** Overrides the style of the box. */
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

/** The dimmed screen and the box in its middle. */
export const Modal = observer(function Modal(props: ModalProps) {
  const { isLandscape, dimensions } = useContainer(UIStore).screenInfo;
  const {
    isOpen = false,
    containerWidth = dimensions.width,
    containerHeight = dimensions.height,
    fullscreen = false,
    onPressOutside,
    animate = true,
    style,
    children,
    ...rest
  } = props;
  if (!isOpen) return null;

  const sides = [containerWidth, containerHeight];
  const width = isLandscape ? Math.max(...sides) : containerWidth;
  const height = isLandscape ? Math.min(...sides) : containerHeight;
  // The measured size lags behind a turn of the device, and a phone's browser would widen the page to fit it.
  const size: ViewStyle = fullscreen
    ? { width, height, maxWidth: '100%', maxHeight: height, borderRadius: 0 }
    : {
        width: Math.min(width * 0.9, MODAL_WIDTH_DEFAULT),
        maxWidth: dimensions.width * 0.9,
        maxHeight: isLandscape ? height : height * MODAL_MAX_HEIGHT_RATIO,
      };

  return (
    <View {...rest} style={styles.layer}>
      <Backdrop testID="modalBackdrop" onPress={onPressOutside} style={[styles.backdrop, animate && fade]} />
      <View style={[styles.box, size, animate && fade, style]}>
        <ScrollView contentContainerStyle={fullscreen ? styles.screen : styles.content}>{children}</ScrollView>
      </View>
    </View>
  );
});

const fade = arrival({ opacity: 0 }, FADE);

const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    zIndex: MODAL_Z_INDEX,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  backdrop: { backgroundColor: colors.black, opacity: 0.5 },
  content: { flexGrow: 1 },
  // As high as the modal and no higher, so that full-screen content can scroll a part of itself and keep its buttons in
  // view.
  screen: { height: '100%' },
  box: { minHeight: MIN_HEIGHT, borderRadius: 2, overflow: 'hidden', backgroundColor: colors.grey3 },
});
