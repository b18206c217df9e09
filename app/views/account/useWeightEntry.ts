/*
 * Keeps the text being typed apart from the numeric weight, so that half-finished input such as
 * "72." survives the renders that `onChange` causes. While text is held, the field shows it; on
 * blur it is dropped and the field shows the weight again with one decimal.
 */
import type { TextFieldProps } from '@app/components/inputs/TextField';
import { tStr } from '@app/core/translation/tStr';
import { writeForEditing } from '@app/core/translation/writeNumber';
import { roundUnits } from '@app/core/units/conversions';
import { useState } from 'react';

interface WeightEntry {
  /** In the member's unit. */
  readonly weight: number;
  readonly isMetric: boolean;
  readonly onChange: (weight: number) => void;
  readonly onLeave: () => void;
}

/** The props of a text field that takes a weight with one decimal, after a point or a comma. */
export function useWeightEntry({ weight, isMetric, onChange, onLeave }: WeightEntry) {
  // Null means that nothing is being edited.
  const [typed, setTyped] = useState<string | null>(null);
  const unit = isMetric ? tStr('kgs') : tStr('lbs');
  // `??` and not `||`: a cleared field holds an empty string and must stay empty instead of
  // jumping back to the weight.
  const value = typed ?? writeForEditing(weight.toFixed(1));
  return {
    label: `${tStr('Weight')} (${unit})`,
    accessibilityHint: `${tStr('Weight')} ${value} (${unit})`,
    value,
    inputMode: 'decimal',
    onChangeText(entered: string) {
      const text = entered.replace(',', '.');
      // Lets through "", "72", "72." and "72.5", but not ".5" or "1,2,3", of which only the first
      // comma was replaced. Refused input changes nothing, so the field keeps its last text.
      if (!/^(\d+\.?\d*)?$/.test(text)) return;
      setTyped(writeForEditing(text));
      // The caller gets a rounded number while the field keeps what was typed: 72.46 reports 72.5.
      // A cleared field reports 0.
      onChange(roundUnits(Number(text), 1));
    },
    onBlur() {
      setTyped(null);
      onLeave();
    },
  } satisfies TextFieldProps;
}
