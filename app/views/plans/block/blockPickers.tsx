/*
 * Offers two pickers for a block, one for its catalogue plan and one for its volume. Both show the
 * present choice with an arrow, and report a choice to the caller only if it differs from the
 * present one. They hold no state: the caller passes the selected value and gives back the new one
 * after it has handled the change.
 */
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerItem } from '@app/components/picker/PickerItem';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { CustomPlanVolume } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { getFullCustomPlanVolumeName } from '@app/domain/plans/custom/CustomPlan';
import type { SchedulingBlock } from '@app/domain/plans/custom/SchedulingBlock';
import { StyleSheet } from 'react-native';

export interface PlanOptionPickerProps {
  /**
   * Only these three fields are needed, so a caller can do without a complete block.
   */
  readonly block: Pick<SchedulingBlock, 'planOptions' | 'planId' | 'title'>;
  /** Stands in the field instead of the name of the block's plan. */
  readonly heading?: string;
  readonly onChange: (planId: number) => void;
}

/** Chooses the catalogue plan that fills a block. A block without a choice only shows its title. */
export function PlanOptionPicker({ block: { planOptions, planId, title }, heading, onChange }: PlanOptionPickerProps) {
  useSubscribeToLanguageChanges();
  if (!planOptions.length) return <Heading level="6" text={title} />;
  // The field shows the part of the name before the first spaced dash: "Example Build - Mid
  // Volume" becomes "Example Build", as the volume has a picker of its own. If that part is empty,
  // the block's title takes its place.
  return (
    <BasicPicker
      title={tStr('Training Plan')}
      selectedValue={planId}
      // A preview resets the days of the block, so choosing the plan that the block already has must not ask for one.
      onSelectedValueChange={(id: number) => id !== planId && onChange(id)}
      containerStyle={styles.field}
      inputRenderer={({ selectedLabel }) => (
        <>
          <Heading level="6" text={heading ?? (selectedLabel.split(' - ')[0]?.trim() || title)} style={styles.text} />
          <Icon name="arrow-down" size={12} />
        </>
      )}
    >
      {planOptions.map(({ id, name }) => (
        <PickerItem key={id} value={id} label={name} />
      ))}
    </BasicPicker>
  );
}

/**
 * The order in which the volumes are listed.
 */
const VOLUMES = [CustomPlanVolume.Low, CustomPlanVolume.Mid, CustomPlanVolume.High];

export interface VolumePickerProps {
  readonly title: string;
  readonly selectedValue: CustomPlanVolume;
  readonly onChange: (volume: CustomPlanVolume) => void;
}

/**
 * Ignores a choice of the present volume for the same reason as the plan picker: the caller
 * answers a change with a preview, which would discard moved days.
 */
export function VolumePicker({ title, selectedValue, onChange }: VolumePickerProps) {
  useSubscribeToLanguageChanges();
  return (
    <BasicPicker
      title={title}
      selectedValue={selectedValue}
      onSelectedValueChange={(volume: CustomPlanVolume) => volume !== selectedValue && onChange(volume)}
      containerStyle={styles.field}
      inputRenderer={({ selectedLabel }) => (
        <>
          <BodyText level="small" weight="semibold" text={selectedLabel} />
          <Icon name="arrow-down" size={10} />
        </>
      )}
    >
      {VOLUMES.map((volume) => (
        <PickerItem key={volume} value={volume} label={getFullCustomPlanVolumeName(volume)} />
      ))}
    </BasicPicker>
  );
}

/**
 * The text may shrink, so a long plan name gives way and leaves room for the arrow.
 */
const styles = StyleSheet.create({
  field: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: MIN_TOUCH_SIDE },
  text: { flexShrink: 1 },
});
