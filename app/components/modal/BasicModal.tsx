/*
 * Draws the usual content of a modal: title, message, the caller's own children and a footer of
 * buttons, with a way to close it and a cover while an action runs. `BasicModal` holds no state:
 * everything comes from its props except the window size, which it reads from `UIStore` for
 * fullscreen. It hands the labels and handlers to `ModalButtons`, which picks and orders the
 * buttons and lays them out in a `ModalFooter`. The title, message, footer, buttons and close
 * control are exported too, so that other modals can be put together from the same parts.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, TouchableOpacity, View, type ViewProps } from 'react-native';
import Button, { type ButtonProps } from '../buttons/Button';
import { MIN_TOUCH_SIDE } from '../buttons/TouchTarget';
import { Loading } from '../feedback/Loading';
import { Icon } from '../icons/Icon';
import { LayerTitle } from '../layers/LayerTitle';
import { UIStore } from '../screen-info/UIStore';
import { BodyText, type BodyTextProps } from '../text/BodyText';
import type { HeadingProps } from '../text/Heading';
import { colors } from '../theme/colors';
import { safeArea } from '../theme/safeArea';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

/**
 * The labels decide what is drawn: a handler without its label has no effect. Pressing the primary
 * or secondary button calls its handler and nothing else, so a handler that should also close the
 * modal must do so itself.
 */
export interface ModalButtonsProps {
  readonly primaryLabel?: string;
  readonly onPrimary?: () => void;
  readonly secondaryLabel?: string;
  readonly onSecondary?: () => void;
  readonly isSecondaryAfterPrimary?: boolean;
  readonly stackVertically?: boolean;
  /** A small text button below the others, in place of the close control. */
  readonly cancelButtonText?: string;
  /**
   * Called by the cancel button, or by the close control of `BasicModal` when there is no
   * `cancelButtonText`.
   */
  readonly onClose?: () => void;
  /**
   * Disables the primary and secondary buttons; `BasicModal` also lays its loading cover over the
   * content.
   */
  readonly isLoading?: boolean;
  readonly footerStyle?: ViewProps['style'];
}

/**
 * The remaining view props, such as `testID`, go to the outermost view.
 */
export interface BasicModalProps extends ViewProps, Omit<ModalButtonsProps, 'footerStyle'> {
  readonly title?: string;
  readonly message?: string;
  /** Under the message. */
  readonly children?: ReactNode;
  /**
   * Fills at least the window, centres the content and adds a visible text to the close control.
   */
  readonly fullscreen?: boolean;
  /**
   * Leaves out the grey surface. Together with `fullscreen`, what lies behind is blurred instead.
   */
  readonly transparentBackground?: boolean;
  readonly removePadding?: boolean;
}

export const BasicModal = observer(function BasicModal(props: BasicModalProps) {
  const {
    title,
    message,
    children,
    primaryLabel,
    onPrimary,
    secondaryLabel,
    onSecondary,
    isSecondaryAfterPrimary,
    stackVertically,
    cancelButtonText,
    onClose,
    fullscreen = false,
    transparentBackground = false,
    removePadding = false,
    isLoading = false,
    style,
    ...rest
  } = props;
  // Read while an observer renders, so a fullscreen modal follows a change of the window's size.
  // The height serves as a minimum, and longer content can grow past it.
  const { width, height } = useContainer(UIStore).screenInfo.dimensions;
  const buttons = { primaryLabel, onPrimary, secondaryLabel, onSecondary, isSecondaryAfterPrimary, stackVertically };

  // The caller's `style` comes last and wins over the surface and the fullscreen size.
  return (
    <View
      {...rest}
      style={[
        styles.outer,
        !transparentBackground && styles.surface,
        fullscreen && { width, minHeight: height },
        fullscreen && transparentBackground && styles.blurred,
        style,
      ]}
    >
      <View style={[safeArea('Top', 'Right', 'Bottom', 'Left'), fullscreen && styles.fill]}>
        <View style={[styles.body, fullscreen && styles.fullscreenBody, removePadding && styles.bare]}>
          {title ? <ModalTitle text={title} /> : null}
          {message ? <ModalMessage text={message} /> : null}
          {children}
          <ModalButtons {...buttons} {...{ cancelButtonText, onClose, isLoading }} />
        </View>
        {onClose && !cancelButtonText && <CloseControl hasText={fullscreen} onPress={onClose} />}
      </View>
      {isLoading && <Loading isTranslucent backgroundColor={fullscreen ? 'grey2' : 'grey3'} style={styles.cover} />}
    </View>
  );
});

/**
 * The level and colour stand before the spread, so a caller can replace them, while `style` is
 * taken out and added to the centring instead of replacing it.
 */
export function ModalTitle({ style, ...rest }: HeadingProps) {
  return <LayerTitle level="4" color="white" {...rest} style={[styles.title, style]} />;
}

export function ModalMessage({ style, ...rest }: BodyTextProps) {
  return <BodyText {...rest} style={[styles.centred, style]} />;
}

/**
 * Side by side, the buttons wrap when they run out of width; stacked, the footer stretches across
 * its parent.
 */
export function ModalFooter({
  stackVertically = false,
  style,
  ...rest
}: ViewProps & { readonly stackVertically?: boolean }) {
  return <View {...rest} style={[styles.footer, stackVertically ? styles.column : styles.row, style]} />;
}

/** Nothing without a primary or secondary label. */
export function ModalButtons(props: ModalButtonsProps) {
  const { primaryLabel, onPrimary, secondaryLabel, onSecondary, isSecondaryAfterPrimary = false } = props;
  const { stackVertically = false, cancelButtonText, onClose, isLoading = false, footerStyle } = props;
  // An empty label counts as none, just like a missing one.
  const secondary = secondaryLabel ? { text: secondaryLabel, onPress: onSecondary } : null;
  const primary = primaryLabel ? { text: primaryLabel, onPress: onPrimary, type: 'primary' as const } : null;
  // The secondary button comes first unless `isSecondaryAfterPrimary` is set. With one label, a
  // single entry is left after the filter. The label also serves as the React key below, so the
  // two labels must differ.
  const buttons = (isSecondaryAfterPrimary ? [primary, secondary] : [secondary, primary]).filter(
    (button) => button !== null,
  );
  if (buttons.length === 0) return null;
  return (
    <ModalFooter stackVertically={stackVertically} style={footerStyle}>
      {buttons.map((button) => (
        <FooterButton
          key={button.text}
          {...button}
          stretch={stackVertically}
          isInPair={!stackVertically && buttons.length > 1}
          isDisabled={isLoading}
        />
      ))}
      {cancelButtonText ? (
        <Button
          size="small"
          type="basic"
          text={cancelButtonText}
          textStyle={styles.underlined}
          style={styles.cancel}
          onPress={onClose}
        />
      ) : null}
    </ModalFooter>
  );
}

/**
 * Only buttons that share a row grow. In a footer 352 wide, two buttons of 120 and the gap of 16
 * take 256, and the other 96 is split between them, up to 320 each. A lone button keeps its own
 * width unless it is stacked.
 */
function FooterButton({ isInPair, ...props }: ButtonProps & { readonly isInPair: boolean }) {
  return <Button {...props} style={[styles.button, isInPair && styles.paired]} />;
}

/**
 * The subscription renders the control again when the language changes, as its label is translated
 * during render. Without `hasText` only the icon shows, and the accessibility label still names
 * the control.
 */
export function CloseControl({ hasText, onPress }: { readonly hasText: boolean; readonly onPress: () => void }) {
  useSubscribeToLanguageChanges();
  return (
    <TouchableOpacity
      accessibilityRole="button"
      accessibilityLabel={tStr('Close')}
      testID="modalClose"
      onPress={onPress}
      style={styles.close}
    >
      {hasText && <BodyText level="small" text={tStr('Close')} />}
      <Icon name="close" />
    </TouchableOpacity>
  );
}

/**
 * `bare` clears all three paddings because `paddingVertical` and `paddingHorizontal` win over a
 * plain `padding`, whatever the order of the styles.
 */
const styles = StyleSheet.create({
  outer: { justifyContent: 'center', flexGrow: 1 },
  surface: { backgroundColor: colors.grey3 },
  blurred: { backdropFilter: 'blur(12px)' },
  fill: { flex: 1 },
  body: { paddingVertical: 48, paddingHorizontal: 24 },
  fullscreenBody: { flex: 1, justifyContent: 'center', alignItems: 'center', padding: 24 },
  bare: { paddingVertical: 0, paddingHorizontal: 0, padding: 0 },
  title: { textAlign: 'center', marginBottom: 16 },
  centred: { textAlign: 'center' },
  footer: { marginTop: 32, justifyContent: 'center', alignItems: 'center', gap: 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  column: { flexDirection: 'column', alignSelf: 'stretch' },
  button: { minWidth: 120 },
  // Two buttons that do not fit side by side wrap, and then each fills its line.
  paired: { flexGrow: 1, maxWidth: 320 },
  cancel: { marginTop: 8, alignSelf: 'center' },
  underlined: { textDecorationLine: 'underline' },
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    minWidth: MIN_TOUCH_SIDE,
    height: MIN_TOUCH_SIDE,
    paddingHorizontal: 14,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
  // Keeps presses from the buttons, so that the action under way cannot be started twice.
  cover: { pointerEvents: 'auto' },
});
