/*
 * Provides the two pickers on a ride's card, one for the duration that the rider prefers and one
 * for the ride type. Both are controlled: the chosen value comes in as a prop, and a new choice
 * goes out through a callback without being kept here. Option labels are translated while
 * rendering, which is why both subscribe to language changes.
 */
import { MIN_TOUCH_SIDE, TouchTarget } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerItem, PickerItemSeparator } from '@app/components/picker/PickerItem';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { RideType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';
import { SchedulingCardData, SchedulingCardDataLabel } from './cardPieces';
import { localizeRideType } from './rideTypes';

/**
 * A function and not a constant, so that the labels are translated anew on each call. A value is
 * the minutes that onSelected receives, and its label has to say the same length: 75 goes with 1
 * hr 15 min.
 */
const standardOptions = () => [
  { value: 30, label: tStr('30 min') },
  { value: 45, label: tStr('45 min') },
  { value: 60, label: tStr('1 hr') },
  { value: 75, label: tStr('1 hr 15 min') },
  { value: 90, label: tStr('1 hr 30 min') },
  { value: 105, label: tStr('1 hr 45 min') },
  { value: 120, label: tStr('2 hrs') },
];

const extendedOptions = () => [
  ...standardOptions(),
  { value: 150, label: tStr('2 hrs 30 min') },
  { value: 180, label: tStr('3 hrs') },
  { value: 210, label: tStr('3 hrs 30 min') },
  { value: 240, label: tStr('4 hrs') },
  { value: 270, label: tStr('4 hrs 30 min') },
  { value: 300, label: tStr('5 hrs') },
];

/**
 * Marks the prescribed duration among the options. The other values are numbers, so this string
 * cannot clash with one of them, and choosing it calls onClear instead of onSelected.
 */
const PRESCRIBED = 'prescribed';

export interface PreferredDurationPickerProps {
  /** The duration that the plan prescribes. */
  readonly emptyLabel: string;
  /** In minutes. */
  readonly selectedDuration: number | null;
  readonly onSelected: (minutes: number) => void;
  readonly onClear: () => void;
  /** The plan is on the calendar, so its duration is the current one, and the rider cannot go back to it. */
  readonly showCurrent: boolean;
  /**
   * Adds the lengths from 150 to 300 minutes, and so also decides which selectedDuration is
   * recognised.
   */
  readonly extendedDurations: boolean;
}

export function PreferredDurationPicker(props: PreferredDurationPickerProps) {
  useSubscribeToLanguageChanges();
  const { emptyLabel, selectedDuration, onSelected, onClear, showCurrent, extendedDurations } = props;
  const options = extendedDurations ? extendedOptions() : standardOptions();
  // Null, or a number missing from the options, finds nothing, and the picker then shows the
  // prescribed duration. With the standard options a stored 150 does so; the stored value itself
  // is left alone.
  const selected = options.find(({ value }) => value === selectedDuration);
  return (
    <BasicPicker
      title={tStr('Preferred Duration')}
      accessibilityLabel={`${selected?.label ?? emptyLabel} ${tStr('Duration')}`}
      accessibilityHint={tStr('Preferred Duration')}
      selectedValue={selected?.value ?? PRESCRIBED}
      onSelectedValueChange={(value: number | typeof PRESCRIBED) =>
        value === PRESCRIBED ? onClear() : onSelected(value)
      }
      containerStyle={styles.shrinks}
      inputRenderer={({ selectedLabel }) => (
        <>
          <TouchTarget />
          <Choice label={selectedLabel} />
          <SchedulingCardDataLabel text={tStr('Duration')} />
        </>
      )}
    >
      <PickerItemSeparator label={showCurrent ? tStr('Current') : tStr('Prescribed')} />
      <PickerItem value={PRESCRIBED} label={emptyLabel} isDisabled={showCurrent} />
      <PickerItemSeparator label={tStr('Custom')} />
      {options.map((option) => (
        <PickerItem key={option.value} {...option} />
      ))}
    </BasicPicker>
  );
}

/**
 * The order here is the order in the picker.
 */
const RIDE_TYPES = [RideType.VLIndoor, RideType.VLOutdoor, RideType.GroupRide, RideType.SoloRide];

export interface RideTypePickerProps {
  readonly selectedType: RideType;
  readonly onSelected: (rideType: RideType) => void;
}

export function RideTypePicker({ selectedType, onSelected }: RideTypePickerProps) {
  useSubscribeToLanguageChanges();
  return (
    <BasicPicker
      title={tStr('Ride Type')}
      selectedValue={selectedType}
      onSelectedValueChange={onSelected}
      containerStyle={styles.framed}
      inputRenderer={({ selectedLabel }) => <Choice label={selectedLabel} />}
    >
      {RIDE_TYPES.map((rideType) => (
        <PickerItem key={rideType} value={rideType} label={localizeRideType(rideType)} />
      ))}
    </BasicPicker>
  );
}

/**
 * The wrapper around the text may shrink, so a long label gives way and the arrow keeps its place.
 */
function Choice({ label }: { readonly label: string }) {
  return (
    <View style={styles.choice}>
      <View style={styles.shrinks}>
        <SchedulingCardData text={label} />
      </View>
      <Icon name="arrow-down" size={10} />
    </View>
  );
}

const styles = StyleSheet.create({
  shrinks: { flexShrink: 1 },
  choice: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  framed: {
    minHeight: MIN_TOUCH_SIDE,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.grey6,
  },
});
