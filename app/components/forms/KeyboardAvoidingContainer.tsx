/*
 * Pads the bottom of a view by the part of it that the keyboard covers. While a behavior is set, a
 * keyboard change has the view measured in the window, and the resulting overlap is kept in state
 * and applied as padding.
 */
import { useContainer } from '@app/core/container/useContainer';
import { isIOS } from '@platform/device/startFlags';
import { onKeyboardChange } from '@platform/keyboard/keyboard';
import { useEffect, useRef, useState } from 'react';
import { View, type ViewProps } from 'react-native';
import { UIStore } from '../screen-info/UIStore';
import { KeyboardDismissArea } from './KeyboardDismissArea';

export interface KeyboardAvoidingContainerProps extends ViewProps {
  readonly dismissKeyboardOnTouch?: boolean;
  /** Without it, it is left to the device to keep the field in view. */
  readonly behavior?: 'padding' | 'height';
  /** Room to keep above the keyboard. */
  readonly keyboardVerticalOffset?: number;
}

/** Keeps its content above the on-screen keyboard. */
export function KeyboardAvoidingContainer(props: KeyboardAvoidingContainerProps) {
  const {
    dismissKeyboardOnTouch = false,
    behavior = isIOS ? 'padding' : undefined,
    keyboardVerticalOffset = 0,
    style,
    ...rest
  } = props;
  const view = useRef<View>(null);
  const uiStore = useContainer(UIStore);
  const [overlap, setOverlap] = useState(0);

  useEffect(() => {
    if (!behavior) return undefined;
    return onKeyboardChange((covered) =>
      view.current?.measureInWindow((_x, y, _width, height) => {
        // On a screen 800 high, a view at y 100 with height 600 has 100 below it, so a keyboard
        // covering 300 gives 200 of padding, plus the offset.
        const below = uiStore.screenInfo.dimensions.height - y - height;
        setOverlap(covered > 0 ? Math.max(0, covered - below + keyboardVerticalOffset) : 0);
      }),
    );
  }, [behavior, keyboardVerticalOffset, uiStore]);

  // The overlap comes last, so it replaces a `paddingBottom` in the caller's style, even when it
  // is 0.
  const container = <View {...rest} ref={view} style={[style, { paddingBottom: overlap }]} />;
  return dismissKeyboardOnTouch ? <KeyboardDismissArea>{container}</KeyboardDismissArea> : container;
}
