/*
 * Provides what scheduling forms have in common: the props a panel hands to its form, the frame
 * with the footer button, and the date field. A form passes its useForm result to
 * SchedulingFormFrame, which submits it and decides when the button can be pressed.
 */
import { DateField } from '@app/components/date-time/DateField';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import type { Form } from '@app/components/forms/useForm';
import type { SidePanelState } from '@app/components/forms/useSidePanelState';
import type { DateTime } from '@app/core/dates/DateTime';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { ReactNode } from 'react';

/** What a panel gives to its form. */
export interface SchedulingFormProps<Values> {
  /**
   * A new entry can be submitted unchanged, whereas an existing one must differ from its initial
   * values first.
   */
  readonly isNew: boolean;
  readonly initialValues: Values;
  /** Resolves with null if nothing was saved. */
  readonly onSubmit: (values: Values, before: readonly Values[]) => Promise<PlannedActivity | null>;
  readonly sidePanelState: SidePanelState;
}

interface SchedulingFormFrameProps {
  readonly title: string;
  readonly submitButtonText: string;
  readonly sidePanelKey: string;
  /**
   * change and touch depend on the type of the values, so leaving them out lets forms with
   * different values share this frame.
   */
  readonly form: Omit<Form<object>, 'change' | 'touch'>;
  readonly isNew: boolean;
  readonly isBusy?: boolean;
  readonly sidePanelState: SidePanelState;
  readonly children: ReactNode;
}

export function SchedulingFormFrame(props: SchedulingFormFrameProps) {
  const { submitButtonText, form, isNew, isBusy = false, children, ...panel } = props;
  // The button is disabled while a submit is running or the caller is busy, which keeps a second
  // press from submitting again.
  const button2 = {
    text: submitButtonText,
    onPress: () => void form.submit(),
    props: { isDisabled: form.isSubmitting || isBusy || (!isNew && !form.isChanged) },
  };
  return (
    <SidePanelForm {...panel} formState={form} footer={{ type: 'back-and-success', button2 }}>
      <FormFields>{children}</FormFields>
    </SidePanelForm>
  );
}

export function DayField({ date, onChange }: { readonly date: DateTime; readonly onChange: (day: DateTime) => void }) {
  return (
    <ScrollingFormItem id="date">
      <DateField selectedDate={date} onSelectedDateChange={onChange} />
    </ScrollingFormItem>
  );
}
