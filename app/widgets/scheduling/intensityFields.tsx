/*
 * Provides the two fields that set how hard an activity is: a picker of intensity levels and a
 * number field for the TSS. Both report the same pair of intensity and TSS, so a parent can keep
 * them in step with one handler. Choosing a level fills in an estimated TSS, while typing a TSS
 * turns the intensity into "custom".
 */
import { WholeNumberInput, type WholeNumberInputProps } from '@app/components/inputs/NumberInput';
import { PickerField } from '@app/components/picker/PickerField';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import type { Duration } from '@app/core/dates/DateTime';
import { estimateTss } from '@app/core/training/trainingStress';
import { tStr } from '@app/core/translation/tStr';
import { convertIntensityToIntensityValue, type Intensity, INTENSITY_KEYS } from '@app/domain/scheduling/effort';

/**
 * Functions rather than strings, so each text is translated when it is asked for. The Record type
 * demands a text for every level.
 */
const TEXTS: Record<Intensity, () => string> = {
  recovery: () => tStr('1 (Recovery)'),
  easy: () => tStr('2 (Easy)'),
  smooth: () => tStr('3 (Smooth)'),
  moderate: () => tStr('4 (Moderate)'),
  tempo: () => tStr('5 (Tempo)'),
  uncomfortable: () => tStr('6 (Uncomfortable)'),
  hard: () => tStr('7 (Hard)'),
  'very-hard': () => tStr('8 (Very Hard)'),
  'race-pace': () => tStr('9 (Race Pace)'),
  'all-out': () => tStr('10 (All Out)'),
  custom: () => tStr('Custom'),
};

export function getIntensityText(intensity: Intensity): string {
  return TEXTS[intensity]();
}

export interface IntensityPickerProps {
  readonly intensity: Intensity | undefined;
  readonly duration: Duration | undefined;
  /** The TSS is the estimate for the duration, and 0 for "custom". */
  readonly onChange: (effort: { intensity: Intensity; tss: number }) => void;
  /** With this, the list begins with a choice that takes the intensity away. */
  readonly onClear?: () => void;
  /** The picker is disabled in any case while there is no duration. */
  readonly isDisabled?: boolean;
}

export function IntensityPicker({ intensity, duration, onChange, onClear, isDisabled }: IntensityPickerProps) {
  useSubscribeToLanguageChanges();
  // "custom" is put after the regular levels, at the end of the list.
  const options = [...INTENSITY_KEYS, 'custom' as const].map((value) => ({ value, label: getIntensityText(value) }));
  const choose = (chosen: Intensity | 'none') => {
    // "none" exists only inside this picker. It ends in onClear and never reaches onChange.
    if (chosen === 'none') return onClear?.();
    const level = convertIntensityToIntensityValue(chosen);
    // A level without a number, or a missing duration, gives 0. Otherwise the estimate is made
    // from both.
    onChange({ intensity: chosen, tss: level && duration ? estimateTss(level, duration) : 0 });
  };
  return (
    <PickerField
      title={tStr('Intensity')}
      placeholder={tStr('Choose intensity')}
      testID="intensityPicker"
      options={onClear ? [{ value: 'none' as const, label: tStr('Choose Intensity...') }, ...options] : options}
      value={intensity}
      isDisabled={isDisabled || !duration}
      onChange={choose}
    />
  );
}

export interface TssFormFieldProps extends Pick<WholeNumberInputProps, 'editable' | 'onBlur' | 'style'> {
  /**
   * Undefined stands for an empty field, which is different from a TSS of 0.
   */
  readonly tss: number | undefined;
  /** A TSS that is typed belongs to no level. */
  readonly onChange: (effort: { intensity: 'custom'; tss: number | undefined }) => void;
}

/**
 * The rest is spread first, so it cannot replace the label, the test id or the handler set here.
 */
export function TssFormField({ tss, onChange, ...rest }: TssFormFieldProps) {
  useSubscribeToLanguageChanges();
  return (
    <WholeNumberInput
      {...rest}
      label={tStr('TSS')}
      testID="tssInput"
      number={tss}
      onNumberChange={(typed) => onChange({ intensity: 'custom', tss: typed ?? undefined })}
    />
  );
}
