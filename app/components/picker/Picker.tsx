/*
 * Draws a full-screen layer with a dimmed backdrop and a panel fixed to the bottom edge, which
 * holds an optional title bar and the children. It keeps no state of its own: `isOpen` decides
 * whether anything is rendered. The backdrop and the close control both call `onPressOutside`, and
 * closing is left to whoever passed it. The two height constants are shared with
 * BasicPickerWrapper, whose list has to fit into this panel.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, TouchableOpacity, View, type ViewProps } from 'react-native';
import { Shadow } from '../feedback/Shadow';
import { Icon } from '../icons/Icon';
import { Backdrop } from '../layers/Backdrop';
import { LayerLevel } from '../layers/layerStack';
import { useLayerTitleId } from '../layers/LayerTitle';
import { arrival, pickerEasing } from '../motion/transitions';
import { UIStore } from '../screen-info/UIStore';
import { BodyText } from '../text/BodyText';
import { colors } from '../theme/colors';

/** The share of the screen that a picker may take. */
export const PICKER_MAX_HEIGHT_RATIO = 0.58;
/**
 * BasicPickerWrapper subtracts it from the room for its list, so that title bar and list together
 * stay within the panel. It is also the width of the close control, which makes that a square.
 */
export const PICKER_TITLE_HEIGHT = 52;
/**
 * Shared by the backdrop and the panel, so that fading and sliding keep the same pace.
 */
const SLIDE = 200;

export interface PickerProps extends ViewProps {
  readonly isOpen?: boolean;
  /** Without it there is no title bar. */
  readonly title?: string;
  /** Called for a press beside the list, and for the close control. */
  readonly onPressOutside?: () => void;
  /**
   * A share of the screen height: 0.58 of 800 lets the panel grow to 464. BasicPickerWrapper
   * reckons with the constant, not with a ratio passed here.
   */
  readonly maxHeightRatio?: number;
  /** Above modals. */
  readonly alwaysOnTop?: boolean;
  /**
   * Spoken names. The heading falls back to the title, and the close control to the translated
   * 'close'.
   */
  readonly accessibilityLabels?: { readonly heading?: string; readonly closeButton?: string };
  readonly children?: ReactNode;
}

/**
 * PickerContainer uses it for the surrounding layer too, so that both stand on the same level.
 */
export const pickerLevel = (alwaysOnTop = false) => (alwaysOnTop ? LayerLevel.RaisedPicker : LayerLevel.Picker);

/** The dimmed screen and the panel that slides up over it. */
export const Picker = observer(function Picker(props: PickerProps) {
  // `style` is taken out and dropped: the layer has to cover the screen whatever the caller
  // passes.
  const {
    isOpen = false,
    title,
    onPressOutside,
    maxHeightRatio = PICKER_MAX_HEIGHT_RATIO,
    alwaysOnTop,
    accessibilityLabels = {},
    children,
    style: _style,
    ...rest
  } = props;
  const titleId = useLayerTitleId();
  const { height } = useContainer(UIStore).screenInfo.dimensions;
  // Stands below the hooks, because React needs them called in the same order in every render.
  if (!isOpen) return null;
  return (
    <View {...rest} style={[styles.layer, { zIndex: pickerLevel(alwaysOnTop) }]}>
      <Backdrop testID="pickerBackdrop" onPress={onPressOutside} style={[styles.backdrop, fade]} />
      <View style={[styles.panel, { maxHeight: height * maxHeightRatio }, slide]}>
        {title ? (
          <Shadow size="small" backgroundColor="grey3" style={styles.titleBar}>
            <View
              id={titleId}
              role="heading"
              aria-level={2}
              aria-label={accessibilityLabels.heading ?? title}
              style={styles.title}
            >
              <BodyText level="small" text={title} numberOfLines={1} allowFontScaling={false} />
            </View>
            <TouchableOpacity
              accessibilityRole="button"
              accessibilityLabel={accessibilityLabels.closeButton ?? tStr('close')}
              testID="pickerClose"
              onPress={onPressOutside}
              style={styles.close}
            >
              <Icon name="close" size={12} />
            </TouchableOpacity>
          </Shadow>
        ) : null}
        <View style={styles.content}>{children}</View>
      </View>
    </View>
  );
});

const fade = arrival({ opacity: 0 }, SLIDE, pickerEasing);
/**
 * The percentage refers to the panel's own height, so the panel starts just below the edge of the
 * screen however many rows it holds.
 */
const slide = arrival({ transform: 'translateY(100%)' }, SLIDE, pickerEasing);

/**
 * The layer's hidden overflow conceals the panel while it is below the edge. `content` may shrink,
 * so a long list scrolls inside the panel's maximum height. `title` may shrink too, so a long one
 * is cut short before it pushes the close control out.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  backdrop: { backgroundColor: colors.black, opacity: 0.4 },
  panel: { position: 'absolute', bottom: 0, width: '100%', overflow: 'hidden', backgroundColor: colors.grey3 },
  titleBar: {
    height: PICKER_TITLE_HEIGHT,
    zIndex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  title: { flexShrink: 1, paddingLeft: 16 },
  close: { width: PICKER_TITLE_HEIGHT, height: PICKER_TITLE_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  content: { flexShrink: 1 },
});
