import { ActivityType } from '@app/core/enumerations';
import type { PlanEventStage } from '@app/domain/scheduling/PlanEvent';
import type { Draft } from './Draft';

/** A leg or a stage while it is typed: its TSS can be empty. */
export type StageFormValues = Omit<PlanEventStage, 'tss'> & { readonly tss: number | undefined };
export type StageForm = Draft<StageFormValues>;

export function createStageFormValues(fields: Partial<StageFormValues> = {}): StageFormValues {
  return { id: crypto.randomUUID(), type: ActivityType.Cycling, name: '', tss: 0, description: '', ...fields };
}

export function createStage({ values }: StageForm): PlanEventStage {
  return { ...values, tss: values.tss ?? 0 };
}
