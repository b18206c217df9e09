/*
 * Lays out a side panel with a header, a scrolling form and a footer, and joins the state of the
 * form to that of its submission. The form state says which errors to show and whether there are
 * unsaved changes, which `useLeaveQuestion` is told about. The side panel state says how the last
 * submission went: a failure puts a notice above the fields and brings it into view, and the
 * footer gets the status as well.
 */
import { useContainer } from '@app/core/container/useContainer';
import { isIOS } from '@platform/device/startFlags';
import { revealFirst } from '@platform/focus/revealFirst';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Footer, type FooterDescription } from '../side-panel/blocks/Footer';
import { SidePanelContent, SidePanelContentWrapper } from '../side-panel/blocks/SidePanelContent';
import { type HeaderButton, SidePanelHeader } from '../side-panel/blocks/SidePanelHeader';
import { ISidePanelServiceType } from '../side-panel/ISidePanelService';
import { FormNotification } from './FormNotification';
import type { ChangeableFormState } from './FormState';
import { KeyboardAvoidingContainer } from './KeyboardAvoidingContainer';
import { ScrollingForm } from './ScrollingForm';
import { useLeaveQuestion } from './useLeaveQuestion';
import type { SidePanelState } from './useSidePanelState';

export interface SidePanelFormProps {
  readonly title: string;
  readonly subtitle?: string;
  /** Replaces the header's back button. */
  readonly primaryHeaderButton?: HeaderButton;
  readonly formState: ChangeableFormState;
  readonly footer?: FooterDescription;
  readonly sidePanelState: SidePanelState;
  /** The key under which the panel was opened. */
  readonly sidePanelKey?: string;
  readonly children?: ReactNode;
}

/**
 * Both branches name a behavior, so the container follows the keyboard here even where its own
 * default would leave that to the device.
 */
const avoidance = isIOS
  ? ({ behavior: 'padding', keyboardVerticalOffset: 0 } as const)
  : ({ behavior: 'height', keyboardVerticalOffset: 14 } as const);

/**
 * A side panel around a form: says above the fields why a submission failed, keeps what was typed, and asks before the
 * rider leaves changes behind.
 */
export function SidePanelForm(props: SidePanelFormProps) {
  // What is left over goes to the header: the title, the subtitle and the primary button. A prop
  // added to this form reaches the header too unless it is taken out here.
  const { formState, footer, sidePanelState, sidePanelKey, children, ...header } = props;
  const { panelType } = useContainer(ISidePanelServiceType).getSidePanelMeta(sidePanelKey);
  const { submissionStatus, error } = sidePanelState;
  const { isChanged } = formState;
  useLeaveQuestion(props.title, isChanged);
  // A success holds only until the next change: with the status still at `success`, typing makes
  // `isChanged` true and the form counts as unsaved again.
  const isSaved = submissionStatus === 'success' && !isChanged;
  const notice = useRef<View>(null);
  // Effects run after the notice is mounted, so its ref is set by then. Depending on the status
  // alone, this does not pull the rider back to the notice while fields are being edited.
  useEffect(() => {
    if (submissionStatus === 'error') revealFirst([notice.current]);
  }, [submissionStatus]);
  return (
    <View style={styles.fill}>
      <KeyboardAvoidingContainer {...avoidance} style={styles.fill}>
        <SidePanelHeader {...header} panelType={panelType} />
        <SidePanelContentWrapper>
          <ScrollingForm formState={formState}>
            <SidePanelContent>
              {submissionStatus === 'error' && (
                <View ref={notice} style={styles.notice}>
                  <FormNotification type="error" text={error} />
                </View>
              )}
              {children}
            </SidePanelContent>
          </ScrollingForm>
        </SidePanelContentWrapper>
      </KeyboardAvoidingContainer>
      <Footer footer={footer} submissionStatus={submissionStatus} isSaved={isSaved} panelType={panelType} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  notice: { marginBottom: 24 },
});
