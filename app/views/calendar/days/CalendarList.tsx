/*
 * Shows the view model's rows in a LongList and reports scrolling and pulling back to the view
 * model. Each row brings its key, its height and its content, and renderRow turns the content into
 * the hint, the spinner, a week header or a day. Pulling down loads more past days, after which
 * the rows change and the list renders again.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import Spinner from '@app/components/feedback/Spinner';
import { Icon } from '@app/components/icons/Icon';
import { LongList } from '@app/components/long-list/LongList';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { WeekCard } from '@app/widgets/calendar-cards/WeekCard';
import { focusFirst } from '@platform/focus/focusFirst';
import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CalendarViewModel } from '../CalendarViewModel';
import { CalendarDayCard } from './CalendarDayCard';
import type { CalendarRow } from './CalendarRows';

/**
 * Used both as the list's testID and as the target of focusFirst, which have to agree.
 */
const LIST_ID = 'calendarList';

/** All loaded weeks as one scrolling column. */
export const CalendarList = observer(function CalendarList({ viewModel }: { readonly viewModel: CalendarViewModel }) {
  // The callback stays the same function while the view model does, so rendering this component
  // again does not hand the list a new renderer.
  const renderRow = useCallback(
    ({ content, height }: CalendarRow) => {
      // The two strings have to be ruled out first, because only week and day items have a type to
      // look at.
      if (content === 'hint') return <PullHint />;
      if (content === 'spinner') return <Spinner size={20} style={styles.spinner} />;
      if (content.type === 'week') return <WeekCard item={content} height={height} />;
      return <CalendarDayCard item={content} height={height} viewModel={viewModel} />;
    },
    [viewModel],
  );
  // The arrow and page keys scroll at once, unless a panel has opened together with the calendar.
  const accessibility = useContainer(AccessibilityService);
  const view = useRef<View>(null);
  // Effects run after the view is mounted, so the ref is filled by the time focusFirst gets it.
  useEffect(() => {
    if (accessibility.isViewFocused) focusFirst(view.current, LIST_ID);
  }, [accessibility]);
  // The initial row key is read untracked, so a change of it alone does not render the list again.
  // The rows and the loading flag are tracked and do.
  return (
    <View ref={view} style={styles.list}>
      <LongList
        label={tStr('Calendar')}
        ref={viewModel.setList}
        testID={LIST_ID}
        rows={viewModel.rows.all}
        renderRow={renderRow}
        initialRowKey={untracked(() => viewModel.initialRowKey)}
        onPosition={viewModel.onPosition}
        onRefresh={() => void viewModel.loadMoreDaysInPast()}
        isRefreshing={viewModel.loadingMoreInPast}
      />
    </View>
  );
});

function PullHint() {
  // Nothing else would render the hint after a change of language, as it has no props and is not
  // an observer.
  useSubscribeToLanguageChanges();
  return (
    <View style={styles.hint}>
      <Icon name="arrow-tail-down" size={12} color="grey9" />
      <BodyText text={tStr('Pull to load more...')} level="micro" color="grey9" />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  hint: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', columnGap: 6, paddingTop: 12 },
  spinner: { margin: 'auto' },
});
