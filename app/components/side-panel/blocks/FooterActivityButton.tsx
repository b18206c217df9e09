/*
 * Wraps a button so that it is disabled and shows a spinner in place of its icon while isBusy is
 * set. The caller owns that state; nothing here starts or ends it.
 */
import type { ComponentType } from 'react';
import { StyleSheet } from 'react-native';
import type { ButtonProps } from '../../buttons/Button';
import Spinner from '../../feedback/Spinner';
import { SidePanelFooterButton } from './SidePanelFooterButton';

export interface FooterActivityButtonProps extends ButtonProps {
  /**
   * It gets the spinner as its child, so a replacement has to render children.
   */
  readonly ButtonComponent?: ComponentType<ButtonProps>;
  readonly isBusy?: boolean;
}

/** A button that waits for what it started. */
export function FooterActivityButton(props: FooterActivityButtonProps) {
  const {
    ButtonComponent = SidePanelFooterButton,
    isBusy = false,
    isDisabled = false,
    icon,
    accessibilityState,
    style,
    ...rest
  } = props;
  // rest comes first, so the busy state wins over it. The caller's style comes last and may
  // replace the busy opacity.
  return (
    <ButtonComponent
      {...rest}
      icon={isBusy ? undefined : icon}
      isDisabled={isBusy || isDisabled}
      aria-busy={isBusy}
      accessibilityState={{ ...accessibilityState, busy: isBusy }}
      style={[isBusy && styles.busy, style]}
    >
      {isBusy && <Spinner size={16} backgroundColor="light" foregroundColor="white" style={{ marginRight: 8 }} />}
    </ButtonComponent>
  );
}

const styles = StyleSheet.create({
  // Less dimmed than a disabled button, so that the spinner stays visible.
  busy: { opacity: 0.8 },
});
