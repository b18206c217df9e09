/*
 * Asks the member to confirm the date of birth and the weight, and calls `onUpdated` once both are
 * saved and sent. useForm holds the entered values and their errors, while DobOrWeightForm
 * supplies the rules, the marks and the saving. Edits flow into useForm through `change`, and Next
 * passes them on to the view model's `save`. After a failed save the form stays open with the
 * reason and a second button that closes the modal.
 */
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { setAccessibilityFocus } from '@app/components/feedback/setAccessibilityFocus';
import { ErrorWrapper } from '@app/components/forms/ErrorWrapper';
import { useForm } from '@app/components/forms/useForm';
import TextField from '@app/components/inputs/TextField';
import {
  FullscreenModalFooter,
  FullscreenModalScrollView,
  FullscreenModalText,
  FullscreenModalTitle,
  PrimaryButton,
  SecondaryButton,
} from '@app/components/modal/fullscreenBlocks';
import { ModalService } from '@app/components/modal/ModalService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { BirthDate } from '@app/domain/member/biometricRules';
import { BirthDateField } from '@app/widgets/member/BirthDateField';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type DobOrWeight, DobOrWeightForm } from './DobOrWeightForm';
import { useWeightEntry } from './useWeightEntry';

export const DobOrWeightFormView = observer(function DobOrWeightFormView({
  onUpdated,
}: {
  readonly onUpdated: () => void;
}) {
  const { viewModel } = useViewModel(DobOrWeightForm);
  const modals = useContainer(ModalService);
  const { values, errors, change, submit, isSubmitting } = useForm({
    initialValues: viewModel.initialValues,
    validate: (entered) => viewModel.validate(entered),
    // `save` answers false on failure, so `onUpdated` is skipped and the member can press Next
    // again.
    onSubmit: async (entered) => (await viewModel.save(entered)) && onUpdated(),
  });
  const { isMetric, marks } = viewModel;
  // The weight is marked on leaving the field rather than at each key, since a half-typed number
  // such as the 7 of 71 may break the rules.
  const weightEntry = useWeightEntry({
    weight: values.weight,
    isMetric,
    onChange: (weight) => change({ weight }),
    onLeave: () => errors.weight === undefined && marks.add('weight'),
  });
  // `values` still holds the previous date in this render, so the new one is merged in before the
  // check. Without that, the old date would decide whether the mark appears.
  const pickBirthDate = (dateOfBirth: BirthDate) => {
    change({ dateOfBirth });
    if (!viewModel.validate({ ...values, dateOfBirth }).dateOfBirth) marks.add('dateOfBirth');
  };
  // Adapts this form to the shape ErrorWrapper reads: a list of field and message pairs, empty
  // when the field is valid. `isSaving` is fed from the marks, so it shows an accepted entry and
  // not a running request.
  const wrapperOf = (field: keyof DobOrWeight) => {
    const message = errors[field];
    const getErrors = () => (message ? [[field, message] as const] : []);
    return { field, viewModel: { getErrors }, isSaving: marks.has(field) };
  };
  // Next is disabled during a save, which prevents a second one from starting, and also while any
  // field has an error. Not Now appears only once a save has failed, and goes again when a retry
  // clears the failure.
  return (
    <>
      <FullscreenModalScrollView>
        <View style={styles.column}>
          <Introduction />
          <ErrorWrapper {...wrapperOf('dateOfBirth')} hasMarkAbove>
            <BirthDateField value={values.dateOfBirth} onChange={pickBirthDate} />
          </ErrorWrapper>
          <ErrorWrapper {...wrapperOf('weight')}>
            <TextField {...weightEntry} />
          </ErrorWrapper>
          {viewModel.failure && <FormErrorMessage text={viewModel.failure} />}
        </View>
      </FullscreenModalScrollView>
      <FullscreenModalFooter>
        <PrimaryButton
          text={isSubmitting ? tStr('Saving…') : tStr('Next')}
          isDisabled={isSubmitting || Object.values(errors).some(Boolean)}
          onPress={() => void submit()}
        />
        {viewModel.failure && <SecondaryButton text={tStr('Not Now')} onPress={modals.close} />}
      </FullscreenModalFooter>
    </>
  );
});

/**
 * The three texts form one accessible element with a joined label, so a screen reader reads them
 * in one go. The ref callback is a module function that keeps its identity, so React calls it on
 * mounting and not again at each render.
 */
const Introduction = observer(function Introduction() {
  const title = tStr('Please Verify Your Date of Birth and Weight');
  const description = tStr(
    'For accurate results, Kestrel Detection needs your date of birth and weight. Please confirm they’re entered correctly below.',
  );
  const note = tStr('Your personal information will not be shared with third parties.');
  return (
    <View ref={setAccessibilityFocus} accessible role="summary" aria-label={[title, description, note].join('. ')}>
      <FullscreenModalTitle color="white" text={title} />
      <FullscreenModalText text={description} />
      <FullscreenModalText level="small" color="grey9" text={note} style={styles.note} />
    </View>
  );
});

/**
 * The column fills a narrow screen and stops at 520 on a wide one, where it is centred.
 */
const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: 520, alignSelf: 'center', gap: 24 },
  note: { marginTop: 8 },
});
