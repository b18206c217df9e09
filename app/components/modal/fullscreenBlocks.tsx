/*
 * Wraps the app's scroll view, text and button components in the spacing and alignment of a
 * full-screen modal. The blocks hold no state and pass on what they are given, so a modal is
 * composed by nesting them. The device kind is read from a start flag, partly while the style
 * sheet is built at load, so the layout does not adapt to a later change. The two main buttons
 * depend on each other's order, because the margin between them belongs to the secondary one.
 */
import { isTablet } from '@platform/device/startFlags';
import { ScrollView, type ScrollViewProps, StyleSheet, View, type ViewProps } from 'react-native';
import Button, { type ButtonProps } from '../buttons/Button';
import LinkText, { type LinkTextProps } from '../buttons/LinkText';
import { LayerTitle } from '../layers/LayerTitle';
import { BodyText, type BodyTextProps } from '../text/BodyText';
import type { HeadingProps } from '../text/Heading';
import { colors } from '../theme/colors';

// The building blocks of full-screen modals.

export function FullscreenModalScrollView({ style, contentContainerStyle, ...rest }: ScrollViewProps) {
  // The caller's styles come last in both lists, so a single value can be overridden while the
  // others stay.
  return (
    <ScrollView
      {...rest}
      style={[styles.scrollView, style]}
      contentContainerStyle={[styles.scrolled, contentContainerStyle]}
    />
  );
}

export function FullscreenModalTitle({ style, ...rest }: HeadingProps) {
  // The level stands before the spread and gives way to the caller's; the style stands after it,
  // because it is merged rather than replaced.
  return (
    <LayerTitle level={isTablet ? '4' : '5'} {...rest} style={[styles.title, isTablet && styles.centred, style]} />
  );
}

export function FullscreenModalText({ style, ...rest }: BodyTextProps) {
  return <BodyText {...rest} style={[isTablet && styles.centred, style]} />;
}

export function FullscreenModalFooter({ style, ...rest }: ViewProps) {
  return <View {...rest} style={[styles.footer, style]} />;
}

/** On a tablet the first button is the rightmost. */
export function FullscreenModalButtons({ style, ...rest }: ViewProps) {
  // The reversed row changes only what is seen: the keyboard still meets the children in the order
  // in which they are written.
  return <View {...rest} style={[styles.buttons, style]} />;
}

export function PrimaryButton({ style, ...rest }: ButtonProps) {
  // On a phone the button takes the full width; on a tablet it is centred and at least 200 points
  // wide.
  return <Button type="primary" stretch={!isTablet} {...rest} style={[styles.button, style]} />;
}

export function SecondaryButton({ style, ...rest }: ButtonProps) {
  // Expects to follow the primary button among the children. On a tablet the reversed row puts it
  // to the left, so its right margin makes the gap; on a phone it stands underneath, so its top
  // margin does.
  return (
    <Button
      stretch={!isTablet}
      {...rest}
      style={[styles.button, isTablet ? styles.besidePrimary : styles.belowPrimary, style]}
    />
  );
}

export function RejectLink({ style, ...rest }: ButtonProps) {
  // The style reduces the button to underlined text: no side padding, no minimum height, and no
  // border but the one at the bottom.
  return <Button type="basic" {...rest} style={[styles.reject, style]} />;
}

export const RejectLinkText = (props: BodyTextProps) => <BodyText level="small" color="grey10" {...props} />;

/**
 * The level can be replaced by the caller, but the underline and the inline form stand after the
 * spread and cannot.
 */
export const InlineLearnMoreLink = (props: LinkTextProps) => (
  <LinkText level="small" {...props} hasUnderline isInline />
);

export function DebugButtons({ style, ...rest }: ViewProps) {
  return <View {...rest} style={[styles.debugButtons, style]} />;
}

/** For administrators. */
export function DebugButton({ style, ...rest }: ButtonProps) {
  return <Button size="small" type="temp" {...rest} style={[styles.debugButton, style]} />;
}

/**
 * In the scrolled content, flexGrow lets a short page fill the view so that it can be centred,
 * while a long one still grows past it and scrolls.
 */
const styles = StyleSheet.create({
  scrollView: { width: '100%' },
  scrolled: {
    flexGrow: 1,
    justifyContent: 'center',
    paddingTop: 72,
    paddingBottom: 48,
    paddingHorizontal: isTablet ? 172 : 24,
  },
  title: { marginBottom: 16 },
  centred: { textAlign: 'center' },
  footer: { width: '100%', padding: 24, alignItems: 'center', borderTopWidth: 1, borderTopColor: colors.grey5 },
  buttons: {
    flexDirection: isTablet ? 'row-reverse' : 'column',
    alignSelf: 'stretch',
    justifyContent: 'center',
    alignItems: 'center',
  },
  button: { alignSelf: isTablet ? 'center' : 'stretch', minWidth: isTablet ? 200 : undefined },
  besidePrimary: { marginRight: 16 },
  belowPrimary: { marginTop: 16 },
  reject: {
    alignSelf: 'center',
    marginTop: 16,
    minHeight: 0,
    paddingHorizontal: 0,
    borderWidth: 0,
    borderBottomWidth: 1,
    borderBottomColor: colors.grey10,
  },
  debugButtons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', marginTop: 24 },
  debugButton: { margin: 4 },
});
