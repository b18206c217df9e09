// The fields that an event, a leg and a stage share. They stand in a `SidePanelForm`.

import { DurationInput } from '@app/components/date-time/DurationInput';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import { WholeNumberInput } from '@app/components/inputs/NumberInput';
import TextField from '@app/components/inputs/TextField';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import type { Duration } from '@app/core/dates/DateTime';
import { estimateTss } from '@app/core/training/trainingStress';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { convertIntensityToIntensityValue, type Intensity } from '@app/domain/scheduling/effort';
import { getIntensityText, IntensityPicker, TssFormField } from '@app/widgets/scheduling/intensityFields';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * The part of a form's values that the fields below read. Only the name is required, so a form
 * fits while its effort is still empty. An empty number is `undefined` here, which is why the
 * distance input's nullish value is converted.
 */
interface Entered {
  readonly name: string;
  readonly duration?: Duration;
  readonly distance?: number;
  readonly intensity?: Intensity;
  readonly tss?: number;
  readonly description?: string;
}

/**
 * Each field reports only the keys it has changed, such as `{ name }`. The owner must merge them
 * into its values: replacing the values would lose the other fields.
 */
interface FieldProps {
  readonly values: Entered;
  readonly onChange: (changes: Partial<Entered>) => void;
}

export function NameField({ values, onChange, isLocked = false }: FieldProps & { readonly isLocked?: boolean }) {
  useSubscribeToLanguageChanges();
  return (
    <ScrollingFormItem id="name">
      <TextField
        label={tStr('Name')}
        placeholder={tStr('Name')}
        testID="nameInput"
        editable={!isLocked}
        value={values.name}
        onChangeText={(name) => onChange({ name })}
      />
    </ScrollingFormItem>
  );
}

/** The TSS of an intensity level follows the duration. One that the rider typed stays. */
export function DurationField({ values, onChange }: FieldProps) {
  // Without a level for the present intensity, only the duration is reported and the TSS stays as
  // it is. With one, both go out in a single change, so the owner does not hold a new duration
  // beside an old estimate.
  const level = convertIntensityToIntensityValue(values.intensity);
  const change = (duration: Duration) =>
    onChange(level ? { duration, tss: estimateTss(level, duration) } : { duration });
  return (
    <ScrollingFormItem id="duration">
      <DurationInput value={values.duration} onValueChange={change} />
    </ScrollingFormItem>
  );
}

/**
 * Both inputs share one form item, because the forms' validators report an error of the TSS under
 * the key `intensity` too.
 */
function IntensityRow({ intensity, tss }: { readonly intensity: ReactNode; readonly tss: ReactNode }) {
  return (
    <ScrollingFormItem id="intensity">
      <View style={styles.row}>
        <View style={styles.intensity}>{intensity}</View>
        {tss ? <View style={styles.tss}>{tss}</View> : null}
      </View>
    </ScrollingFormItem>
  );
}

/**
 * The TSS box appears once an intensity is chosen, unless `hasTss` is false. Otherwise the `&&`
 * chain gives a falsy value, for which the row leaves out the box, and the picker takes the whole
 * width.
 */
export function IntensityFields({ values, onChange, hasTss = true }: FieldProps & { readonly hasTss?: boolean }) {
  const { intensity, duration, tss } = values;
  return (
    <IntensityRow
      intensity={<IntensityPicker intensity={intensity} duration={duration} onChange={onChange} />}
      tss={hasTss && intensity && <TssFormField tss={tss} onChange={onChange} />}
    />
  );
}

/** A swim has no intensity levels: the rider types its TSS. */
export const SwimFields = observer(function SwimFields({ values, onChange }: FieldProps) {
  // The unit decides only the label. The number is passed on as it was typed, without conversion.
  const isMetric = useContainer(MemberService).current?.isMetric;
  return (
    <>
      <View>
        <WholeNumberInput
          label={isMetric ? tStr('Distance, meters (optional)') : tStr('Distance, yards (optional)')}
          testID="distanceInput"
          number={values.distance}
          onNumberChange={(distance) => onChange({ distance: distance ?? undefined })}
        />
      </View>
      <IntensityRow
        intensity={<TextField label={tStr('INTENSITY')} editable={false} value={getIntensityText('custom')} />}
        tss={<TssFormField tss={values.tss} onChange={onChange} />}
      />
    </>
  );
});

/**
 * An absent description shows as an empty text. Clearing the input reports `''`, not `undefined`.
 */
export function DescriptionField({ values, onChange }: FieldProps) {
  useSubscribeToLanguageChanges();
  return (
    <View>
      <MultiLineInput
        label={tStr('Description (Optional)')}
        value={values.description ?? ''}
        onChangeText={(description) => onChange({ description })}
      />
    </View>
  );
}

/**
 * The TSS box has a fixed width, and the intensity takes what is left of the row after it and the
 * gap.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  intensity: { flex: 1 },
  tss: { width: 72 },
});
