/*
 * Offers the types of ride in a picker and supplies the parts it is drawn with. One list of
 * options feeds both the items and the accessibility label. The closed field comes in two forms: a
 * labelled one, and a short one for the plan wizard that shortens two of the labels and can be
 * drawn without a border. The option row, the short field and the chart icon are exported for use
 * on their own.
 */
import { GroupRideIcon } from '@app/components/icons/GroupRideIcon';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem, type PickerItemProps } from '@app/components/picker/PickerItem';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { RideType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';

/**
 * Built anew on each call, so the labels are translated at the time of rendering.
 */
export function rideTypeOptions() {
  return [
    { value: RideType.VLIndoor, label: tStr('Velantor Inside'), icon: <WorkoutChartIcon /> },
    { value: RideType.VLOutdoor, label: tStr('Velantor Outside'), icon: <WorkoutChartIcon variant="outside" /> },
    { value: RideType.GroupRide, label: tStr('Group Ride'), icon: <GroupRideIcon size={16} /> },
    { value: RideType.SoloRide, label: tStr('Solo Ride'), icon: <Icon name="bicycle" size={16} color="grey9" /> },
  ];
}

/**
 * Only the two Velantor types have a shorter word. The group and solo rides keep the label they
 * came with.
 */
function formatOpenRidesPickerDisplay(rideType: RideType, label: string): string {
  if (rideType === RideType.VLIndoor) return tStr('Inside');
  return rideType === RideType.VLOutdoor ? tStr('Outside') : label;
}

export interface OpenRidesPickerProps {
  readonly currentRideType: RideType;
  readonly onSelectionChange: (rideType: RideType) => void;
  readonly isDisabled?: boolean;
  /** The short field of the plan wizard's week. */
  readonly isBlueprint?: boolean;
  /**
   * Takes effect only together with isBlueprint, since the labelled field ignores it.
   */
  readonly isPrimary?: boolean;
}

export function OpenRidesPicker(props: OpenRidesPickerProps) {
  useSubscribeToLanguageChanges();
  const { currentRideType, onSelectionChange, isDisabled, isBlueprint = false, isPrimary = false } = props;
  const options = rideTypeOptions();
  // Empty when the current type is not among the four options, for example for a type that is
  // offered elsewhere.
  const current = options.find(({ value }) => value === currentRideType)?.label ?? '';
  // The picker passes in the label of the selected value, and the short form replaces it where it
  // can.
  const field = ({ selectedLabel }: { selectedLabel: string }) =>
    isBlueprint ? (
      <SchedulePickerInput value={formatOpenRidesPickerDisplay(currentRideType, selectedLabel)} isPrimary={isPrimary} />
    ) : (
      <PickerInput label={tStr('Type of Ride')} value={selectedLabel} />
    );
  // In the wizard the accessibility label is left out altogether rather than passed as undefined.
  return (
    <BasicPicker
      title={tStr('Change Activity Type')}
      {...(!isBlueprint && { accessibilityLabel: `${tStr('Type of Ride')} ${current}` })}
      isDisabled={isDisabled}
      selectedValue={currentRideType}
      onSelectedValueChange={onSelectionChange}
      inputRenderer={field}
    >
      {options.map((option) => (
        <ActivityCustomOption key={option.value} {...option} />
      ))}
    </BasicPicker>
  );
}

export interface SchedulePickerInputProps {
  readonly label?: string;
  readonly value: string;
  readonly isPrimary?: boolean;
  readonly testId?: string;
}

/**
 * isPrimary is taken out here because it only picks styles. When it is false or missing, both
 * style props are falsy and React Native ignores them.
 */
export function SchedulePickerInput({ isPrimary, ...rest }: SchedulePickerInputProps) {
  return <PickerInput {...rest} style={isPrimary && styles.borderless} inputStyle={isPrimary && styles.bold} />;
}

/**
 * Draws its own text and icon as children of the item, while the whole item, label included, is
 * still passed on to PickerItem.
 */
export function ActivityCustomOption({ icon, ...item }: PickerItemProps & { readonly icon: ReactNode }) {
  const { label, isSelected } = item;
  return (
    <PickerItem {...item} style={styles.option}>
      <BodyText
        text={label}
        level="small"
        color={isSelected ? 'white' : 'grey12'}
        weight={isSelected ? 'semibold' : undefined}
      />
      {icon}
    </PickerItem>
  );
}

/**
 * The variant changes only the colour of the bars. The drawing keeps its 16 by 16 view box, so
 * size scales it without touching the path.
 */
export function WorkoutChartIcon(props: { readonly variant?: 'inside' | 'outside'; readonly size?: number }) {
  const { variant = 'inside', size = 16 } = props;
  return (
    <Svg viewBox="0 0 16 16" width={size} height={size}>
      <Rect width={16} height={16} rx={2} fill={colors.black} />
      <Path d="M1 15v-3h1V9h3v3h1.5V7h3v5H11V5h3v7h1v3z" fill={variant === 'inside' ? colors.blue4 : colors.green} />
    </Svg>
  );
}

/**
 * The option style pushes the label and the icon to opposite ends of the row.
 */
const styles = StyleSheet.create({
  borderless: { borderWidth: 0 },
  bold: { fontWeight: 'bold' },
  option: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
