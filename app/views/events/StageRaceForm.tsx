/*
 * Edits a stage race stage by stage. The list on top selects, deletes or returns to the event, the
 * fields below write into the current stage, and the footer moves between stages or saves the
 * race. All of it reads the same manager.stageRace, so a selection in the list changes the fields
 * and the buttons with it. Saving calls onSave only after the submission of the whole race has
 * succeeded.
 */
import { useClick } from '@app/components/analytics/useClick';
import { DateField } from '@app/components/date-time/DateField';
import { FormDivider } from '@app/components/forms/FormDivider';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { FooterActivityButton } from '@app/components/side-panel/blocks/FooterActivityButton';
import { SidePanelFooterGutter, SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import {
  SidePanelFooterButton,
  SidePanelFooterIconButton,
} from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { DescriptionField, DurationField, IntensityFields, NameField } from './fields/effortFields';
import { FurtherForm, type FurtherFormProps } from './FurtherForm';
import { EVENT_FORM_INDEX } from './model/EventFormManager';
import type { StageForm, StageFormValues } from './model/stageForms';
import { StageRaceFormRow } from './StageRaceFormRow';

export interface StageRaceFormProps extends FurtherFormProps {
  readonly minDate: DateTime;
  /** Receives the id of a stored race that the rider deletes. */
  readonly deleteEvent?: (eventId: string) => void;
}

/**
 * A stage shows no error before it has been submitted once, even if it is already invalid. After
 * that the mark follows isValid and turns from error to success as the input is mended.
 */
function statusOf(form: StageForm) {
  if (!form.hasSubmitted) return 'pending';
  return form.isValid ? 'success' : 'error';
}

/**
 * Shows the event itself as the first row, then one row for each stage. Pressing the event's row
 * goes back to its form, and its delete button concerns the whole race.
 */
const StageList = observer(function StageList({ manager, deleteEvent }: StageRaceFormProps) {
  const modals = useContainer(ModalService);
  const panels = useContainer(SidePanelService);
  const click = useClick();
  const { stageRace, eventForm } = manager;

  // Opens a question with two answers. Only Confirm carries an action; Cancel just closes the
  // modal.
  const ask = (title: string, message: string, onConfirm: () => void) => {
    const answer = (label: string, then?: () => void) =>
      click(label, () => {
        // The modal closes before the action runs, since that action may close the panels or
        // remove the stage that was asked about.
        modals.close();
        then?.();
      });
    const confirm = { primaryLabel: tStr('Confirm'), onPrimary: answer('confirm', onConfirm) };
    const cancel = { secondaryLabel: tStr('Cancel'), onSecondary: answer('cancel') };
    modals.open({ component: BasicModal, props: { title, message, ...confirm, ...cancel } });
  };
  const askAboutEvent = () => {
    // Nothing has been stored under this race, so leaving the panels is enough to drop it and
    // deleteEvent is not called.
    if (!stageRace.isStored) {
      return ask(tStr('Discard Event'), tStr('Are you sure you want to discard this event?'), () => panels.closeAll());
    }
    ask(tStr('Delete Event'), tStr('Are you sure you want to delete this event? This cannot be undone.'), () => {
      // Without a deleteEvent from the caller, confirming only closes the panels.
      deleteEvent?.(eventForm.values.eventId);
      panels.closeAll();
    });
  };
  // Deletes by position in stageForms, whereas the rows are keyed by the stage's id. The rows that
  // remain thus keep their identity when the positions after a deleted stage move down by one.
  const askAboutStage = (index: number) =>
    ask(tStr('Discard Stage'), tStr('Are you sure you want to discard this stage?'), () => manager.deleteStage(index));

  return (
    <>
      <FormDivider heading={tStr('Event Name')} />
      <StageRaceFormRow
        isCurrent
        status="success"
        title={eventForm.values.name}
        onPress={() => manager.show(EVENT_FORM_INDEX)}
        onDelete={askAboutEvent}
      />
      <FormDivider heading={tStr('Stages')} />
      <View style={styles.stages}>
        {stageRace.stageForms.map((form, index) => (
          <StageRaceFormRow
            key={form.values.id}
            title={form.values.name}
            status={statusOf(form)}
            isCurrent={form === stageRace.current}
            onPress={() => stageRace.select(index)}
            onDelete={() => askAboutStage(index)}
          />
        ))}
      </View>
    </>
  );
});

/**
 * The arrows and Add Stage depend on the current stage, but Save depends on the race as a whole.
 * An error in stage 1 blocks Save while stage 2 is open, yet leaves the arrows usable.
 */
const StageButtons = observer(function StageButtons({ manager, sidePanelState, onSave }: FurtherFormProps) {
  const click = useClick();
  const { stageRace } = manager;
  // Undefined, and so not held, when there is no current stage.
  const isHeld = stageRace.current?.hasErrors;
  // Serves both the right arrow and Add Stage. The latter is enabled on the last stage only: on
  // stage 2 of 3 the arrow works and Add Stage is off, on stage 3 both are on, provided that the
  // current stage has no errors.
  const next = () => stageRace.next();
  return (
    <>
      <SidePanelFooterIconButton icon="arrow-left" accessibilityLabel={tStr('Back')} onPress={() => manager.goBack()} />
      <SidePanelFooterGutter />
      <SidePanelFooterIconButton
        icon="arrow-right"
        accessibilityLabel={tStr('Next')}
        isDisabled={isHeld}
        onPress={next}
      />
      <SidePanelFooterSpacer />
      <SidePanelFooterButton text={tStr('Add Stage')} isDisabled={isHeld || !stageRace.isOnLastStage} onPress={next} />
      <SidePanelFooterGutter />
      <FooterActivityButton
        type="primary"
        text={tStr('Save')}
        isBusy={sidePanelState.submissionStatus === 'submitting'}
        isDisabled={stageRace.hasErrors}
        onPress={click('save', () => stageRace.submit() && onSave())}
      />
    </>
  );
});

/** Lists the stages of a race, and edits one of them. */
export const StageRaceForm = observer(function StageRaceForm(props: StageRaceFormProps) {
  const { manager, sidePanelState, minDate } = props;
  const { current, isStored } = manager.stageRace;
  // With no current stage there is nothing to edit. The frame is then not mounted either, nor is
  // its back handling.
  if (!current) return null;
  const { values } = current;
  // Bound to the stage of this render. Selecting another stage renders again and gives the fields
  // a new target.
  const field = { values, onChange: (changes: Partial<StageFormValues>) => current.updateValues(changes) };
  // The fields sit in a fragment keyed by the stage's id. Another stage therefore mounts fresh
  // inputs, and nothing that an input keeps for itself, such as half-typed text, carries over from
  // the previous one.
  return (
    <FurtherForm
      manager={manager}
      title={isStored ? tStr('Edit Stage') : tStr('Add Stage')}
      form={current}
      sidePanelState={sidePanelState}
      buttons={<StageButtons {...props} />}
    >
      <StageList {...props} />
      <FormDivider heading={tStr('Details')} />
      <Fragment key={values.id}>
        <NameField {...field} />
        <ScrollingFormItem id="date">
          <DateField
            testID="datePicker"
            selectedDate={values.date}
            minDate={minDate}
            onSelectedDateChange={(date) => current.updateValues({ date })}
          />
        </ScrollingFormItem>
        <DurationField {...field} />
        <IntensityFields {...field} />
        <DescriptionField {...field} />
      </Fragment>
    </FurtherForm>
  );
});

const styles = StyleSheet.create({
  stages: { gap: 2 },
});
