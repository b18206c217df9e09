/*
 * Presents a single week as a plain scrolling column of days, with buttons below to step to the
 * week before or after. The view model owns the week: a button asks it to move, the new week
 * renders here, and an effect then announces its date range. A second effect moves the focus to a
 * day's date when the view model requests it.
 */
import { QueuedAnnouncer } from '@app/components/accessibility/QueuedAnnouncer';
import Button from '@app/components/buttons/Button';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { buildRangeLabelForAccessibility } from '@app/widgets/calendar-cards/weekTexts';
import { AdaptationNotice, useRoomForNotice } from '@app/widgets/plans/AdaptationNotice';
import { focusFirst } from '@platform/focus/focusFirst';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AddButton } from '../AddButton';
import type { CalendarViewModel } from '../CalendarViewModel';
import { CalendarDayCard, dateCellId } from './CalendarDayCard';
import { getDayHeight } from './dayLayout';

/** A screen reader cannot read through a list that creates its rows while scrolling, so it gets one week at a time. */
export const SpokenWeek = observer(function SpokenWeek({ viewModel }: { readonly viewModel: CalendarViewModel }) {
  // Both are read during rendering, so a new week or a new focus request renders this component
  // and lets the effects below compare their dependencies.
  const { weekHeaderItem: week, focusRequest } = viewModel;
  const announcer = useContainer(QueuedAnnouncer);
  const { locale } = useDateFormatter();
  const view = useRef<View>(null);
  const paddingBottom = useRoomForNotice();

  // Announces on mount and again when the week or the language changes. The clones keep the week's
  // own start date untouched, and adding 6 days gives the last day, so a Monday the 3rd is
  // announced with Sunday the 9th.
  useEffect(() => {
    const monday = week.startDate.clone().locale(locale);
    announcer.announce(buildRangeLabelForAccessibility(monday, monday.clone().add(6, 'days')));
  }, [announcer, week, locale]);
  // The effect depends on the request object and not on its day, so a new request for the same day
  // moves the focus again. It runs after rendering, when the days of the current week are already
  // in the view.
  useEffect(() => {
    if (focusRequest) focusFirst(view.current, dateCellId(focusRequest.dayId), { scrolls: true });
  }, [focusRequest]);

  // The key gives each week a fresh ScrollView, so a new week starts at its top and not at the old
  // scroll position. The view model itself serves as the facts for getDayHeight, with its roles
  // and its training plan flag.
  return (
    <View ref={view} style={styles.week}>
      <View style={styles.week}>
        <ScrollView key={week.id} contentContainerStyle={{ paddingBottom }}>
          {week.days.map((day) => (
            <CalendarDayCard key={day.id} item={day} height={getDayHeight(day, viewModel)} viewModel={viewModel} />
          ))}
        </ScrollView>
        <AdaptationNotice />
      </View>
      <View style={styles.bar}>
        <Button
          text={tStr('Previous')}
          icon="arrow-tail-left"
          accessibilityLabel="Go back one week"
          onPress={() => void viewModel.voiceOverGoByWeeks(-1)}
          style={styles.step}
        />
        <Button
          text={tStr('Next')}
          icon="arrow-tail-right"
          iconSide="right"
          accessibilityLabel="Go forward one week"
          onPress={() => void viewModel.voiceOverGoByWeeks(1)}
          style={styles.step}
        />
        <AddButton viewModel={viewModel} />
      </View>
    </View>
  );
});

/**
 * The week's area takes the height that is left, which keeps the bar at the bottom. The two step
 * buttons share the bar's remaining width equally.
 */
const styles = StyleSheet.create({
  week: { flex: 1 },
  bar: {
    flexDirection: 'row',
    columnGap: 12,
    padding: 12,
    borderTopWidth: 1,
    borderTopColor: colors.grey4,
    backgroundColor: colors.black,
  },
  step: { flex: 1 },
});
