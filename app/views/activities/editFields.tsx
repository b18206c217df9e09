// The fields that the forms of a completed ride and of a completed activity have in common.

import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import TextField, { type TextFieldProps } from '@app/components/inputs/TextField';
import { BodyText } from '@app/components/text/BodyText';
import { StressEstimateType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { convertIntensityValueToIntensity, type Intensity } from '@app/domain/scheduling/effort';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';

export const NameField = observer(function NameField(props: TextFieldProps) {
  return (
    <ScrollingFormItem id="name">
      <TextField label={tStr('Name')} placeholder={tStr('Please enter a name')} testID="nameInput" {...props} />
    </ScrollingFormItem>
  );
});

export const NotesField = observer(function NotesField(props: TextFieldProps) {
  return (
    <ScrollingFormItem id="notes">
      <MultiLineInput label={tStr('Description (Optional)')} testID="descriptionInput" {...props} />
    </ScrollingFormItem>
  );
});

export interface FigureFieldProps extends Omit<TextFieldProps, 'value' | 'onChange' | 'onChangeText'> {
  /** The name of the form's value. */
  readonly id: 'ftp' | 'tss';
  readonly value: number | null;
  /** Null while the field holds no number. */
  readonly onChange: (value: number | null) => void;
}

/** A whole number. Unlike the kit's field it corrects nothing, so that the form can say what is wrong. */
export function FigureField({ id, value, onChange, ...rest }: FigureFieldProps) {
  const type = (text: string) => {
    const typed = Number.parseInt(text, 10);
    onChange(Number.isNaN(typed) ? null : typed);
  };
  return (
    <ScrollingFormItem id={id}>
      <TextField inputMode="numeric" testID={`${id}Input`} {...rest} value={String(value ?? '')} onChangeText={type} />
    </ScrollingFormItem>
  );
}

/** The choice that the intensity picker shows for a stored estimate. */
export function intensityFromStressEstimate(type: StressEstimateType, value: number | null): Intensity | undefined {
  if (type === StressEstimateType.None) return undefined;
  return type === StressEstimateType.Uir ? convertIntensityValueToIntensity(value ?? 0) : 'custom';
}

export interface TrainingStressProps extends Pick<FigureFieldProps, 'value' | 'onChange' | 'onBlur'> {
  readonly stressEstimateType: StressEstimateType;
  /** Explains the section while there is no estimate. */
  readonly hint: string;
  /** The intensity picker. */
  readonly children: ReactNode;
}

/** Lets the rider estimate the stress of what was recorded without power. The value is the TSS. */
export const TrainingStress = observer(function TrainingStress(props: TrainingStressProps) {
  const { stressEstimateType: type, hint, children, ...tss } = props;
  const label = type === StressEstimateType.ETss ? tStr('HR TSS') : tStr('TSS');
  return (
    <FormFields heading={tStr('Training Stress')}>
      {type === StressEstimateType.None && <BodyText text={hint} level="small" />}
      {children}
      {type !== StressEstimateType.None && (
        <FigureField id="tss" label={label} placeholder={tStr('Enter your TSS')} {...tss} />
      )}
    </FormFields>
  );
});
