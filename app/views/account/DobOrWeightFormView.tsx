import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { useForm } from '@app/components/forms/useForm';
import { NumberInput } from '@app/components/inputs/NumberInput';
import {
  FullscreenModalFooter,
  FullscreenModalScrollView,
  FullscreenModalText,
  FullscreenModalTitle,
  PrimaryButton,
} from '@app/components/modal/fullscreenBlocks';
import { tStr } from '@app/core/translation/tStr';
import { roundUnits } from '@app/core/units/conversions';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { BirthDateField } from '@app/widgets/member/BirthDateField';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { DobOrWeightForm } from './DobOrWeightForm';

export const DobOrWeightFormView = observer(function DobOrWeightFormView({
  onUpdated,
}: {
  readonly onUpdated: () => void;
}) {
  const { viewModel } = useViewModel(DobOrWeightForm);
  const { values, errors, change, submit, isSubmitting } = useForm({
    initialValues: viewModel.initialValues,
    validate: (entered) => viewModel.validate(entered),
    onSubmit: async (entered) => (await viewModel.save(entered)) && onUpdated(),
  });
  return (
    <>
      <FullscreenModalScrollView>
        <View style={styles.column}>
          <View>
            <FullscreenModalTitle color="white" text={tStr('Please Verify Your Date of Birth and Weight')} />
            <FullscreenModalText
              text={tStr(
                'For accurate results, Kestrel Detection needs your date of birth and weight. Please confirm they’re entered correctly below.',
              )}
            />
            <FullscreenModalText
              level="small"
              color="grey9"
              text={tStr('Your personal information will not be shared with third parties.')}
              style={styles.note}
            />
          </View>
          <View>
            <BirthDateField value={values.dateOfBirth} onChange={(dateOfBirth) => change({ dateOfBirth })} />
            {errors.dateOfBirth && <FormErrorMessage text={errors.dateOfBirth} />}
          </View>
          <View>
            <NumberInput
              label={`${tStr('Weight')} (${viewModel.isMetric ? tStr('kgs') : tStr('lbs')})`}
              number={values.weight}
              transform={(weight) => roundUnits(weight, 1)}
              onNumberChange={(weight) => change({ weight })}
            />
            {errors.weight && <FormErrorMessage text={errors.weight} />}
          </View>
          {viewModel.failure && <FormErrorMessage text={viewModel.failure} />}
        </View>
      </FullscreenModalScrollView>
      <FullscreenModalFooter>
        <PrimaryButton
          text={isSubmitting ? tStr('Saving…') : tStr('Next')}
          isDisabled={isSubmitting || !viewModel.isComplete(values)}
          onPress={() => void submit()}
        />
      </FullscreenModalFooter>
    </>
  );
});

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: 520, alignSelf: 'center', gap: 24 },
  note: { marginTop: 8 },
});
