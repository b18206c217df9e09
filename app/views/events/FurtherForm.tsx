/*
 * Wraps the form of a leg or a stage in the side panel that both share. The caller supplies the
 * fields and the footer buttons, while this frame ties the header arrow and the app's back
 * handling to manager.goBack().
 */
import { FormFields } from '@app/components/forms/FormFields';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import type { SidePanelState } from '@app/components/forms/useSidePanelState';
import { SidePanelFooter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { ADD_EVENT } from '@app/navigation/BackHandlerService';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import { EVENT_FORM_KEY } from '@app/slots/scheduling';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { EventFormManager } from './model/EventFormManager';
import type { StageForm } from './model/stageForms';

export interface FurtherFormProps {
  readonly manager: EventFormManager;
  readonly sidePanelState: SidePanelState;
  readonly onSave: () => void;
}

/**
 * Leaves out onSave, because saving belongs to the buttons that the caller passes in.
 */
interface FrameProps extends Omit<FurtherFormProps, 'onSave'> {
  readonly title: string;
  readonly form: StageForm;
  readonly buttons: ReactNode;
  readonly children: ReactNode;
}

/** The frame of the legs and of the stages. Every way back leads one step back, and keeps what was typed. */
export const FurtherForm = observer(function FurtherForm(props: FrameProps) {
  const { manager, title, form, sidePanelState, buttons, children } = props;
  // Holds for as long as the frame is mounted, so a back press steps through the manager.
  useBackWhileOpen(ADD_EVENT, true, () => manager.goBack());
  // The form state is that of the leg or stage on show, except for isChanged, which covers all
  // steps. An edit in another stage therefore still counts as a change here.
  return (
    <SidePanelForm
      title={title}
      primaryHeaderButton={{ icon: 'arrow-left', onPress: () => manager.goBack() }}
      formState={{ ...form.formState, isChanged: manager.isChanged }}
      sidePanelState={sidePanelState}
      sidePanelKey={EVENT_FORM_KEY}
      footer={{ type: 'custom', Component: <SidePanelFooter>{buttons}</SidePanelFooter> }}
    >
      <FormFields>{children}</FormFields>
    </SidePanelForm>
  );
});
