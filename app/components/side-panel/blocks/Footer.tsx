/*
 * Turns the description of a panel's footer into its buttons. The type field picks the
 * arrangement, and the submission status drives only the submitting button, which is busy while
 * the status is submitting and has a saved message beside it after success. Going back is left to
 * the side panel service, which first puts any question registered for the panels being left.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { ReactElement } from 'react';
import { SavedMessage } from '../../feedback/SavedMessage';
import { useSubscribeToLanguageChanges } from '../../translation/useSubscribeToLanguageChanges';
import { ISidePanelServiceType, type SidePanelVariant } from '../ISidePanelService';
import { FooterActivityButton, type FooterActivityButtonProps } from './FooterActivityButton';
import { SidePanelFooter, SidePanelFooterSpacer } from './SidePanelFooter';
import { SidePanelFooterButton } from './SidePanelFooterButton';

/**
 * Only submitting and success change what the footer draws; after an error the button looks as it
 * does for none and can be pressed again.
 */
export type SubmissionStatus = 'none' | 'submitting' | 'success' | 'error';

export interface FooterButton {
  readonly text: string;
  readonly onPress: () => void;
  /** Override what the footer chooses for the button. */
  readonly props?: Partial<FooterActivityButtonProps>;
}

/**
 * button1 stands before the spacer and button2 after it.
 */
export type FooterDescription =
  | { readonly type: 'back-only'; readonly onBack?: () => void }
  | { readonly type: 'back-and-success'; readonly onBack?: () => void; readonly button2: FooterButton }
  | { readonly type: 'custom-and-success'; readonly button1: FooterButton; readonly button2: FooterButton }
  | { readonly type: 'success-only'; readonly button2: FooterButton; readonly disabled?: boolean }
  | { readonly type: 'custom'; readonly Component: ReactElement };

export interface FooterProps {
  readonly footer?: FooterDescription;
  readonly submissionStatus?: SubmissionStatus;
  /** Nothing was changed since the last success, so there is nothing to submit. */
  readonly isSaved?: boolean;
  readonly panelType: SidePanelVariant;
}

interface SuccessProps {
  readonly button: FooterButton;
  readonly status: SubmissionStatus;
  readonly isDisabled?: boolean;
}

/**
 * props are spread after text, onPress and isBusy and so win over them. isDisabled is combined
 * instead: with isSaved true and props.isDisabled false, the button stays disabled.
 */
function Success({ button: { text, onPress, props }, status, isDisabled }: SuccessProps) {
  return (
    <>
      {status === 'success' && <SavedMessage />}
      <FooterActivityButton
        type="primary"
        text={text}
        onPress={onPress}
        isBusy={status === 'submitting'}
        {...props}
        isDisabled={isDisabled || props?.isDisabled}
      />
    </>
  );
}

function Back({ onBack, panelType }: { onBack?: () => void; panelType: SidePanelVariant }) {
  useSubscribeToLanguageChanges();
  const panels = useContainer(ISidePanelServiceType);
  // onBack runs first, while the panel is still open; leave then goes one panel back or asks
  // before it does.
  const goBack = () => {
    onBack?.();
    panels.leave(panelType);
  };
  return <SidePanelFooterButton text={tStr({ id: 'Back' })} onPress={goBack} />;
}

/** The buttons below a panel's content. */
export function Footer({ footer, submissionStatus: status = 'none', isSaved, panelType }: FooterProps) {
  if (!footer) return null;
  // A new type needs its own case, or the function ends without returning an element.
  switch (footer.type) {
    case 'back-only':
      return (
        <SidePanelFooter>
          <Back onBack={footer.onBack} panelType={panelType} />
          <SidePanelFooterSpacer />
        </SidePanelFooter>
      );
    case 'back-and-success':
      return (
        <SidePanelFooter>
          <Back onBack={footer.onBack} panelType={panelType} />
          <SidePanelFooterSpacer />
          <Success button={footer.button2} status={status} isDisabled={isSaved} />
        </SidePanelFooter>
      );
    case 'custom-and-success': {
      // props may replace text and onPress too. The status does not reach this button, so
      // submitting does not disable it.
      const { text, onPress, props } = footer.button1;
      return (
        <SidePanelFooter>
          <FooterActivityButton text={text} onPress={onPress} {...props} />
          <SidePanelFooterSpacer />
          <Success button={footer.button2} status={status} isDisabled={isSaved} />
        </SidePanelFooter>
      );
    }
    // Either reason is enough to disable the button: nothing new to submit, or the description's
    // own flag.
    case 'success-only':
      return (
        <SidePanelFooter>
          <SidePanelFooterSpacer />
          <Success button={footer.button2} status={status} isDisabled={isSaved || footer.disabled} />
        </SidePanelFooter>
      );
    // The element is drawn as given; the status, isSaved and panelType do not reach it.
    case 'custom':
      return footer.Component;
  }
}
