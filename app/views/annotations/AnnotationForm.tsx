/*
 * The form for an annotation's name, kind, dates, description and colour, with a live preview.
 * Edits live in the form state, while the colour that is shown and saved is worked out from that
 * state, the rider's stored preference and the colours of the chosen kind. The caller supplies the
 * title, the starting values and the save function, and the submit wrapper runs that function and
 * drives the state of the side panel.
 */
import { useClick } from '@app/components/analytics/useClick';
import { DateField } from '@app/components/date-time/DateField';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import TextField from '@app/components/inputs/TextField';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { AnnotationTypes } from '@app/core/enumerations';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { AnnotationFormValues } from '@app/domain/annotations/AnnotationEditingService';
import { getPreferredColor, savePreferredColor } from '@app/domain/annotations/preferredColors';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { ANNOTATION_FORM_KEY } from '@app/slots/scheduling';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AnnotationColorPicker, AnnotationKindPicker } from './annotationFields';
import { AnnotationItem } from './AnnotationItem';
import { useAnnotationColors } from './useAnnotationColors';
import { validateAnnotation } from './validateAnnotation';

export interface AnnotationFormProps {
  readonly title: string;
  /** Only those of the first render count. Without a colour, it starts as the one that the rider prefers for the kind. */
  readonly initialValues: AnnotationFormValues;
  /** Resolves with null when nothing was sent. `before` is what may be stored, as `useForm` gives it. */
  readonly onSave: (values: AnnotationFormValues, before: readonly AnnotationFormValues[]) => Promise<object | null>;
}

export const AnnotationForm = observer(function AnnotationForm({ title, onSave, ...props }: AnnotationFormProps) {
  const settings = useContainer(IMemberSettingServiceType);
  const click = useClick();
  const allColors = useAnnotationColors();
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // A parent may build a new object on each render, as CreateAnnotation does. Keeping the first
  // one gives useForm the same initial values throughout.
  const [initialValues] = useState(props.initialValues);

  // Colours belong to a kind, so the picker and the default draw from those of the selected kind.
  const colorsOf = ({ typeId }: AnnotationFormValues) => allColors.filter((each) => each.annotationTypeId === typeId);
  // Settles the colour in order: the one picked, the stored preference for the kind, the first
  // colour of the kind. It stays undefined if the kind has no colours. The result is not written
  // back to the form, so an untouched colour keeps following the kind: switching from a note to an
  // injury shows the preferred injury colour at once.
  const withColor = (values: AnnotationFormValues): AnnotationFormValues => ({
    ...values,
    colorId: values.colorId ?? getPreferredColor(settings, values.typeId) ?? colorsOf(values)[0]?.id,
  });
  const form = useForm({
    initialValues,
    validate: validateAnnotation,
    // The form state may hold no colour, so it is filled in here by the same function that feeds
    // the preview, and what is saved matches what was shown.
    onSubmit: (values, before) => runFormSubmitFn(() => onSave(withColor(values), before)),
  });
  // Rendering uses the completed values, so the picker marks the default colour as selected before
  // the rider has touched it.
  const { name, typeId, date, endDate, description, colorId } = withColor(form.values);

  // The preference is stored at the moment of picking, under the kind now selected, and remains
  // even if the form is never saved. A failure to store it is logged and does not hold up the
  // form.
  const pickColor = (picked: number) => {
    form.change({ colorId: picked });
    logFailureOf(savePreferredColor(settings, typeId, picked), 'The preferred colour was not saved');
  };

  // Picking a kind clears the colour, because the old one belongs to another kind. The two date
  // fields limit each other, so the start cannot be picked after the end nor the end before the
  // start. The end date is optional, and the hint about a single day appears for kinds other than
  // notes while it is empty. An empty name is previewed under a placeholder title that does not
  // enter the form values.
  return (
    <SidePanelForm
      title={title}
      formState={form}
      sidePanelState={sidePanelState}
      sidePanelKey={ANNOTATION_FORM_KEY}
      footer={{ type: 'back-and-success', button2: { text: tStr('Save'), onPress: click('save', form.submit) } }}
    >
      <FormFields>
        <ScrollingFormItem id="name">
          <TextField
            label={tStr('Name')}
            placeholder={tStr('Please enter a name')}
            testID="nameInput"
            value={name}
            onChangeText={(typed) => form.change({ name: typed })}
            onBlur={() => form.touch('name')}
          />
        </ScrollingFormItem>
        <AnnotationKindPicker
          selected={typeId}
          onSelect={(kind) => form.change({ typeId: kind, colorId: undefined })}
        />
        <ScrollingFormItem id="date">
          <DateField
            label={tStr('Start Date')}
            testID="startDatePicker"
            selectedDate={date}
            maxDate={endDate}
            onSelectedDateChange={(day) => form.change({ date: day })}
          />
        </ScrollingFormItem>
        <ScrollingFormItem id="endDate">
          <DateField
            label={tStr('End Date')}
            testID="endDatePicker"
            selectedDate={endDate}
            markedDate={date}
            minDate={date}
            onSelectedDateChange={(day) => form.change({ endDate: day })}
          />
          {!endDate && typeId !== AnnotationTypes.Note && (
            <BodyText
              level="micro"
              color="grey9"
              text={tStr('Without an end date, it lasts one day.')}
              style={styles.hint}
            />
          )}
        </ScrollingFormItem>
        <ScrollingFormItem id="description">
          <MultiLineInput
            label={tStr('Description (Optional)')}
            placeholder={tStr('Enter description here')}
            value={description}
            onChangeText={(typed) => form.change({ description: typed })}
          />
        </ScrollingFormItem>
        <View style={styles.section}>
          <Heading level="8" text={tStr('Color')} />
          <AnnotationColorPicker colors={colorsOf(form.values)} selected={colorId} onSelect={pickColor} />
        </View>
        <View style={styles.section}>
          <Heading level="8" text={tStr('Preview')} />
          <View style={styles.preview}>
            <AnnotationItem title={name || 'New Annotation'} typeId={typeId} colorId={colorId} />
          </View>
        </View>
      </FormFields>
    </SidePanelForm>
  );
});

const styles = StyleSheet.create({
  hint: { marginTop: 4 },
  section: { gap: 12, marginTop: 8 },
  preview: { padding: 16, borderWidth: 1, borderRadius: 2, borderColor: colors.grey5, backgroundColor: colors.grey2 },
});
