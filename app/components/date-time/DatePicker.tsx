import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import type { ReactNode } from 'react';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps } from 'react-native';
import { BANNER_HEIGHT } from '../banners/BannerGroup';
import { ModalService } from '../modal/ModalService';
import { useDateFormatter } from '../translation/useDateFormatter';
import { MonthCalendar } from './MonthCalendar';

export interface DatePickerProps extends Omit<TouchableOpacityProps, 'onPress'> {
  /** The field's label, which is "Date" unless it is given. */
  readonly label?: string;
  /** Draws what the rider sees and presses. */
  readonly inputRenderer?: () => ReactNode;
  readonly selectedDate?: DateTime | null;
  /** The calendar opens on its month when no day is chosen. */
  readonly defaultStartingVisibleDate?: DateTime | null;
  /** The calendar opens on this day and marks it while none is chosen. */
  readonly markedDate?: DateTime | null;
  readonly minDate?: DateTime | null;
  readonly maxDate?: DateTime | null;
  readonly onSelectedDateChange?: (day: StoredDay) => void;
}

/** Opens a month calendar in a modal. */
export function DatePicker(props: DatePickerProps) {
  const {
    label = tStr('Date'),
    inputRenderer,
    selectedDate,
    defaultStartingVisibleDate,
    markedDate,
    minDate,
    maxDate,
    onSelectedDateChange,
    disabled = false,
    children: _children,
    style: _style,
    ...rest
  } = props;
  const modal = useContainer(ModalService);
  const { withLocale, localeData } = useDateFormatter();

  const open = () => {
    const pick = (day: StoredDay) => {
      onSelectedDateChange?.(day);
      modal.close();
    };
    const marked = selectedDate ?? markedDate;
    const firstVisible = marked ?? defaultStartingVisibleDate ?? todayOf();
    modal.open({
      component: MonthCalendar,
      props: { title: tStr('Date'), selectedDate: marked, firstVisible, minDate, maxDate, onPick: pick },
      config: {
        animate: false,
        onPressOutside: modal.close,
        style: styles.calendar,
      },
    });
  };
  // The label includes the visible text, so that voice control can address the field.
  const shown = selectedDate ? withLocale(selectedDate, 'L') : localeData().longDateFormat('L');
  return (
    <TouchableOpacity
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${tStr('Select')}, ${shown}`}
      aria-haspopup="dialog"
      {...rest}
      disabled={disabled}
      onPress={open}
    >
      {inputRenderer?.()}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  // In the middle, by half the height of six weeks. So the header keeps its place when a month has fewer. A banner may lie
  // over the top of the window.
  calendar: {
    position: 'absolute',
    top: `max(${BANNER_HEIGHT}px, 50% - 175px)`,
    maxHeight: `calc(100% - ${BANNER_HEIGHT}px)`,
  } as object,
});
