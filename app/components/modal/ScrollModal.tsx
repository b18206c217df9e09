/*
 * Lays out a title, a message and free content in a scrolling area above a fixed footer of
 * buttons, in a box whose height is limited by the screen's. The scroll view reports its own
 * height and that of its content, and each render derives from the two whether the content
 * overflows. That one flag decides whether the area takes keyboard focus, whether the extra
 * message is appended, whether the footer casts a shadow and whether the close control may show.
 */
import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View, type ViewProps } from 'react-native';
import { UIStore } from '../screen-info/UIStore';
import { CloseControl, ModalButtons, type ModalButtonsProps, ModalMessage, ModalTitle } from './BasicModal';

/**
 * The footer style is left out because the modal sets it itself, depending on whether its content
 * scrolls.
 */
export interface ScrollModalProps extends ViewProps, Omit<ModalButtonsProps, 'footerStyle' | 'isLoading'> {
  readonly title?: string;
  readonly message?: string;
  /** Follows the message while the content scrolls. */
  readonly extraScrollMessage?: string;
  readonly children?: ReactNode;
}

/** A modal whose content scrolls when it is too tall, while its buttons stay in view. */
export const ScrollModal = observer(function ScrollModal(props: ScrollModalProps) {
  const {
    title,
    message,
    extraScrollMessage,
    children,
    primaryLabel,
    onPrimary,
    secondaryLabel,
    onSecondary,
    isSecondaryAfterPrimary,
    stackVertically = true,
    cancelButtonText,
    onClose,
    style,
    ...rest
  } = props;
  const { isTablet, dimensions } = useContainer(UIStore).screenInfo;
  // Infinity until the first layout, so that content measured before its surroundings does not
  // count as overflowing.
  const [room, setRoom] = useState(Infinity);
  const [contentHeight, setContentHeight] = useState(0);
  // One point of slack absorbs fractional heights: in a room of 400, content of 400.6 does not
  // scroll and content of 402 does. Appending the extra message makes the text longer, never
  // shorter, so it does not undo the overflow that caused it.
  const scrolls = contentHeight > room + 1;
  const buttons = { primaryLabel, onPrimary, secondaryLabel, onSecondary, isSecondaryAfterPrimary, stackVertically };
  return (
    <View {...rest} style={[{ maxHeight: dimensions.height - (isTablet ? 200 : 120) }, style]}>
      <ScrollView
        tabIndex={scrolls ? 0 : -1}
        contentContainerStyle={styles.content}
        onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
        onContentSizeChange={(_, height) => setContentHeight(height)}
      >
        {title ? <ModalTitle text={title} /> : null}
        {message ? (
          <ModalMessage text={scrolls && extraScrollMessage ? `${message} ${extraScrollMessage}` : message} />
        ) : null}
        {children}
      </ScrollView>
      <ModalButtons
        {...buttons}
        {...{ cancelButtonText, onClose }}
        footerStyle={[styles.footer, scrolls && styles.raised]}
      />
      {/* The control would lie over what scrolls. */}
      {onClose && !cancelButtonText && !scrolls && <CloseControl hasText={false} onPress={onClose} />}
    </View>
  );
});

const styles = StyleSheet.create({
  content: { paddingTop: 40, paddingHorizontal: 24, paddingBottom: 12 },
  footer: { marginTop: 0, paddingHorizontal: 24, paddingTop: 12, paddingBottom: 24 },
  raised: { boxShadow: '0 -4px 12px rgba(0, 0, 0, 0.5)' },
});
