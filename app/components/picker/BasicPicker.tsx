/*
 * Renders a touchable field and, on a press, hands its choices to the shared PickerService, which
 * holds whatever picker is open. The children become rows that know whether they are selected and
 * what to do when pressed, and BasicPickerWrapper lists them. A `render` component takes the place
 * of that list altogether. Rows are built at the moment of the press, from the props of the latest
 * render.
 */
import { useContainer } from '@app/core/container/useContainer';
import { Children, cloneElement, type ComponentType, isValidElement, type ReactElement, type ReactNode } from 'react';
import { Keyboard, type StyleProp, TouchableOpacity, type TouchableOpacityProps, type ViewStyle } from 'react-native';
import { BasicPickerWrapper } from './BasicPickerWrapper';
import type { PickerProps } from './Picker';
import { PICKER_ITEM_HEIGHT, type PickerItemProps, type PickerValue } from './PickerItem';
import { PickerService } from './PickerService';

export interface BasicPickerProps
  extends
    Omit<TouchableOpacityProps, 'children' | 'onPress'>,
    Pick<PickerProps, 'title' | 'onPressOutside' | 'alwaysOnTop' | 'accessibilityLabels'> {
  /** Draws the field. */
  readonly inputRenderer?: (field: { readonly selectedLabel: string }) => ReactNode;
  /** `PickerItem`s. */
  readonly children?: ReactNode;
  /** A picker that never gets this property is a menu of commands. */
  readonly selectedValue?: PickerValue;
  /** The choice in the middle of the list while none is selected. */
  readonly opensAt?: PickerValue;
  /**
   * Gets the `value` of the pressed row. Rows without a value do not call it.
   */
  readonly onSelectedValueChange?: (value: any) => void;
  readonly closeOnSelect?: boolean;
  readonly isDisabled?: boolean;
  readonly isLoading?: boolean;
  readonly isKeyboardAllowedToOpen?: boolean;
  /**
   * Serves to work out the height and scroll position of the list. It does not resize the rows, so
   * their own `height` has to agree with it.
   */
  readonly pickerItemHeight?: number;
  /** Shown instead of the rows. */
  readonly render?: ComponentType;
  /** The style of the list. */
  readonly style?: StyleProp<ViewStyle>;
  /** The style of the field. */
  readonly containerStyle?: StyleProp<ViewStyle>;
}

type Row = ReactElement<PickerItemProps>;

/** A field that opens a list of choices. */
export function BasicPicker(props: BasicPickerProps) {
  // A `containerStyle` from the caller replaces the default as a whole, and with it the dimming of
  // a disabled field.
  const {
    inputRenderer,
    title,
    children,
    selectedValue = '',
    opensAt,
    onSelectedValueChange,
    closeOnSelect = true,
    onPressOutside,
    isDisabled = false,
    isLoading = false,
    isKeyboardAllowedToOpen = false,
    pickerItemHeight = PICKER_ITEM_HEIGHT,
    alwaysOnTop,
    render,
    style,
    containerStyle = { opacity: isDisabled ? 0.4 : 1 },
    accessibilityLabels,
    testID,
    ...rest
  } = props;
  const picker = useContainer(PickerService);
  // `toArray` flattens nested arrays, drops null and booleans, and gives each element the key that
  // the list needs. The filter then removes bare text, which has no props to read.
  const items = Children.toArray(children).filter((child): child is Row => isValidElement(child));
  // The comparison is strict: a selected `'1'` does not match a row with the value `1`.
  const selected = items.find((item) => item.props.value === selectedValue);
  // Loading blocks presses just as `isDisabled` does, but leaves the opacity alone.
  const isLocked = isDisabled || isLoading;
  // Looks for the property itself, not for its value. `selectedValue={undefined}`, which
  // PickerField passes when nothing is chosen, still makes a list of choices.
  const isMenu = !Object.hasOwn(props, 'selectedValue') && !render;

  const toRow = (item: Row): Row => {
    const { value, onPress } = item.props;
    // A PickerItemSeparator has no value, so it stays as it is and gets no press handler.
    if (value === undefined) return item;
    // The row's own handler runs first, then the value is reported, and closing comes last.
    const choose: PickerItemProps['onPress'] = (event) => {
      onPress?.(event);
      onSelectedValueChange?.(value);
      if (closeOnSelect) picker.close();
    };
    return cloneElement(item, { isSelected: value === selectedValue, onPress: choose });
  };
  const open = () => {
    if (!isKeyboardAllowedToOpen) Keyboard.dismiss();
    // The service does not know `onPressOutside`, so this function joins the two: the caller is
    // told, then the picker closes. Closing after a choice skips it.
    const close = () => {
      onPressOutside?.();
      picker.close();
    };
    const config = { title, accessibilityLabels, alwaysOnTop, onPressOutside: close };
    if (render) picker.open({ component: render, config });
    else
      picker.open({
        component: BasicPickerWrapper,
        props: { rows: items.map(toRow), opensAt, style, pickerItemHeight, title, testID, isMenu },
        config,
      });
  };

  // With the title 'Gear' and a selected row that has the value 3 but no label, this gives 'Gear
  // 3'; with nothing selected, 'Gear'. An `accessibilityLabel` among the other props wins, because
  // `rest` is spread later.
  const label = `${title ?? ''}${title && selected ? ' ' : ''}${selected ? selected.props.label || selected.props.value : ''}`;
  return (
    <TouchableOpacity
      accessibilityLabel={label}
      accessibilityRole="button"
      aria-haspopup={isMenu ? 'menu' : 'dialog'}
      testID={testID}
      activeOpacity={isLocked ? 1 : 0.6}
      {...rest}
      disabled={isLocked}
      onPress={open}
      style={containerStyle}
    >
      {inputRenderer?.({ selectedLabel: selected?.props.label ?? '' })}
    </TouchableOpacity>
  );
}
