/*
 * Shows the calendar's first visible month as a heading and, on a press, a popover in which
 * another month can be picked. The text comes from the view model's firstVisibleMonth, so the
 * title follows the scroll. A pick goes back to the view model through scrollToDateMYD and sets no
 * month here. The one local state, place, holds both where the popover stands and whether it is
 * open.
 */
import { Analytics } from '@app/components/analytics/Analytics';
import { Icon } from '@app/components/icons/Icon';
import { Backdrop } from '@app/components/layers/Backdrop';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { PICKER } from '@app/navigation/BackHandlerService';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import { isTablet } from '@platform/device/startFlags';
import { textScale } from '@platform/device/textScale';
import { observer } from 'mobx-react-lite';
import moment from 'moment';
import { useRef, useState } from 'react';
import { Modal, StyleSheet, TouchableOpacity, useWindowDimensions, View } from 'react-native';
import type { CalendarViewModel } from '../CalendarViewModel';
import { MonthPicker } from './MonthPicker';

const NARROW_SCREEN = 375;
const capped = { maxFontSizeMultiplier: MAX_TEXT_SCALING_FACTOR_SMALL, numberOfLines: 1 };

/** The month at the top of the view. A press opens the months to jump to. */
export const MonthTitle = observer(function MonthTitle({ viewModel }: { readonly viewModel: CalendarViewModel }) {
  const analytics = useContainer(Analytics);
  const { withLocale } = useDateFormatter();
  // A narrow window or, on a phone, enlarged text shortens the month: at a width of 360 September
  // reads "Sep", and at 400 it stays whole unless the text scale is above 1. A tablet goes by its
  // width alone.
  const isShort = useWindowDimensions().width < NARROW_SCREEN || (!isTablet && textScale > 1);
  const anchor = useRef<View>(null);
  const [place, setPlace] = useState<{ left: number; top: number } | null>(null);
  // The open popover takes the back action for itself and closes. This hook, like those above, has
  // to run before the early return for screen readers, since React needs the same hooks in the
  // same order on each render.
  useBackWhileOpen(PICKER, place !== null, () => setPlace(null));

  // Read in UTC, so the device's time zone can't push the first of a month into the month before.
  // Moment counts months from 0, so the picker gets 0 as selectedMonth for January.
  const shown = moment.utc(viewModel.firstVisibleMonth);
  const label = withLocale(shown, 'MMMM YYYY');
  const title = (
    <>
      <Heading level="6" role="none" color="white" text={withLocale(shown, isShort ? 'MMM ' : 'MMMM ')} {...capped} />
      <BodyText level="large" color="grey9" text={withLocale(shown, 'YYYY')} {...capped} />
    </>
  );
  // In this mode the title is a plain heading with no button or popover. The label gives screen
  // readers the full month even where the visible text is shortened.
  if (viewModel.useVoiceOverScreen) {
    return (
      <View role="heading" aria-level={1} aria-label={label} style={[styles.room, styles.title]}>
        {title}
      </View>
    );
  }

  const { minDate, maxDate } = viewModel.calendar.store;
  const close = () => setPlace(null);
  const select = (month: number, year: number) => {
    void analytics.logClickEvent('select_month');
    viewModel.scrollToDateMYD(month, year, 1, 'MonthPicker');
    close();
  };
  // The press measures this outer view in window coordinates and puts the popover at its lower
  // left corner: a top of 50 and a height of 44 give a popover top of 94. Setting place is also
  // what opens the modal, so it never opens before its position is known.
  return (
    <View ref={anchor} role="heading" aria-level={1} style={styles.room}>
      <TouchableOpacity
        accessibilityRole="button"
        aria-label={label}
        aria-expanded={!!place}
        activeOpacity={0.6}
        testID="monthTitle"
        onPress={() => anchor.current?.measureInWindow((left, top, _, height) => setPlace({ left, top: top + height }))}
        style={[styles.title, styles.pressed]}
      >
        {title}
        <Icon name="arrow-down" size={12} />
      </TouchableOpacity>
      <Modal transparent visible={!!place} onRequestClose={close} aria-label={label}>
        <Backdrop onPress={close} />
        <View style={[styles.popover, place]}>
          <MonthPicker
            selectedYear={shown.year()}
            selectedMonth={shown.month()}
            minDate={minDate}
            maxDate={maxDate}
            onMonthSelect={select}
          />
        </View>
      </Modal>
    </View>
  );
});

const styles = StyleSheet.create({
  room: { flex: 1 },
  title: { flexDirection: 'row', alignItems: 'center', columnGap: 4 },
  pressed: { alignSelf: 'flex-start', maxWidth: '100%', height: 44 },
  popover: { position: 'absolute' },
});
