/*
 * Shows the days of a plan adaptation in a side panel and lets the rider accept or skip it.
 * PlanAdaptationViewModel is the shared state: the outer component picks between loading, failure
 * and content, Days reads the pairs, and Decision sends the answer back. Inside Days, the list
 * reports its position to the header and the counter, while the arrows and the Today button move
 * the list the other way.
 */
import { OnlineService } from '@app/api/OnlineService';
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import Button from '@app/components/buttons/Button';
import { spokenName } from '@app/components/buttons/spokenName';
import type { ListPosition } from '@app/components/long-list/ListScroller';
import { LongList, type LongListHandle } from '@app/components/long-list/LongList';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelFooter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SIDE_PANEL_HEADER_PADDING, SidePanelHeader } from '@app/components/side-panel/blocks/SidePanelHeader';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { tStr } from '@app/core/translation/tStr';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AdaptDayRow, type AdaptRow, toRows } from './AdaptDayRow';
import { AdaptPendingNavigation, NAVIGATION_ROOM } from './AdaptPendingNavigation';

/** The planned days beside the adapted ones, and the rider's decision. */
export const AdaptOverview = observer(function AdaptOverview({ onError }: { readonly onError: () => void }) {
  useSendScreenViewEvent('plan_adaptations_overview');
  const viewModel = useContainer(PlanAdaptationViewModel);
  const { isLoading, adaptationFailed } = viewModel;
  const closePanels = useClosePanels();
  // The failure is reported after rendering, since calling the parent while rendering would be a
  // side effect. The effect runs again when onError changes, so a caller should pass a stable
  // function, or a lasting failure is reported more than once.
  useEffect(() => {
    if (adaptationFailed) onError();
  }, [adaptationFailed, onError]);
  // The panels close only when the view model confirms the acceptance. Otherwise this panel stays,
  // and if adaptationFailed is set, the effect above takes over.
  const accept = async () => {
    const isAccepted = await viewModel.acceptAdaptation();
    if (isAccepted) closePanels();
  };
  // The early returns come after all hooks of this component, because React needs the same hooks
  // in the same order on each render.
  if (isLoading) {
    return (
      <BasicSidePanel loading title={tStr('Adaptation Overview')}>
        {null}
      </BasicSidePanel>
    );
  }
  // Nothing is drawn in the time between the failure and the parent's answer to onError.
  if (adaptationFailed) return null;
  return (
    <View style={styles.panel}>
      <Days />
      <Decision accept={accept} />
    </View>
  );
});

/**
 * Defined outside the component, so the list gets the same function on each render.
 */
const renderRow = (row: AdaptRow) => <AdaptDayRow row={row} />;

const Days = observer(function Days() {
  const { activityPairsGroupedData: days, today } = useContainer(PlanAdaptationViewModel);
  const { isScreenReaderEnabled } = useContainer(AccessibilityService);
  // The rows are built again only when the view model hands out another days array, not each time
  // the visible date or the counter changes.
  const rows = useMemo(() => toRows(days), [days]);
  // Keeps the order of the rows, so the day with number n is found at index n - 1.
  const adapted = rows.filter(({ adaptationNumber }) => adaptationNumber > 0);
  const list = useRef<LongListHandle>(null);
  const [firstVisibleDate, setFirstVisibleDate] = useState(today);
  // A pair counts as a change if it has a new activity or if its old one was deleted. The list
  // opens at this row.
  const firstChange = rows.find(({ day }) => day.items.some((pair) => pair.toActivity ?? pair.isFromDeleted));
  // The first change may be a removal, which is no adapted day. Then the list begins at 0, before the first one.
  const topPosition = firstChange?.adaptationNumber ?? 0;
  const [position, setPosition] = useState(topPosition);

  // The last days cannot reach the top of the list, so only the rider's own scrolling moves the counter.
  const follow = ({ visibleRows: [first], isByRider }: ListPosition<AdaptRow>) => {
    // The list may report no visible row, and then the month and the counter stay as they are.
    if (!first) return;
    setFirstVisibleDate(first.day.date);
    // Days that are not adapted leave the counter alone, except for the first row, which brings
    // back topPosition. With adapted days in rows 3 and 8, scrolling down by hand shows 1 from row
    // 3 on, still 1 at row 5, and 2 when row 8 is the first visible one.
    if (isByRider && (first.adaptationNumber || first === rows[0])) setPosition(first.adaptationNumber || topPosition);
  };
  // Sets the counter itself, because follow ignores scrolling that the rider did not do. Without a
  // row, nothing scrolls and the counter returns to topPosition.
  const jump = (row: AdaptRow | undefined) => {
    if (row) list.current?.jumpTo(row.key);
    setPosition(row?.adaptationNumber || topPosition);
  };
  // The floating arrows are left out when a screen reader is on, and when no day is adapted. Their
  // positions count from 1, so moving to 3 jumps to adapted[2]. The empty view at the end of the
  // list gives the last day room to scroll clear of the bar.
  return (
    <>
      <AdaptOverviewHeader firstVisibleDate={firstVisibleDate} scrollToTop={() => jump(rows[0])} />
      <View style={styles.days}>
        {!isScreenReaderEnabled && adapted.length > 0 && (
          <AdaptPendingNavigation position={position} total={adapted.length} onMove={(to) => jump(adapted[to - 1])} />
        )}
        <LongList ref={list} rows={rows} renderRow={renderRow} initialRowKey={firstChange?.key} onPosition={follow}>
          <View style={styles.room} />
        </LongList>
      </View>
    </>
  );
});

/**
 * The month and the year follow the first visible day, which Days passes in again after each
 * reported position.
 */
function AdaptOverviewHeader(props: { readonly firstVisibleDate: StoredDay; readonly scrollToTop: () => void }) {
  const { withLocale } = useDateFormatter();
  const { firstVisibleDate: date, scrollToTop } = props;
  return (
    <SidePanelHeader title={tStr('Adaptation Overview')}>
      <BodyText
        level="small"
        color="grey10"
        text={tStr('Based on your recent performance, we can adjust your upcoming workouts to maximize your training.')}
      />
      <View style={styles.month}>
        <BodyText role="img" accessibilityLabel={withLocale(date, 'MMMM YYYY')}>
          <BodyText text={withLocale(date, 'MMM')} weight="bold" color="grey15" /> {withLocale(date, 'YYYY')}
        </BodyText>
        <Button
          size="small"
          text={tStr('Today')}
          accessibilityLabel={spokenName(tStr('Today'), tStr('Go to current date'))}
          onPress={scrollToTop}
        />
      </View>
    </SidePanelHeader>
  );
}

const Decision = observer(function Decision({ accept }: { readonly accept: () => Promise<void> }) {
  const viewModel = useContainer(PlanAdaptationViewModel);
  const closePanels = useClosePanels();
  const { isOnline } = useContainer(OnlineService);
  const bus = useContainer(MessageBus);

  // Publishes one action for the decision, and one more for each colour that occurs. With red days
  // but no yellow ones, that makes two messages. Nobody waits for them, so tracking cannot delay
  // the decision.
  const track = (decision: string, onRedDay: string, onYellowDay: string) => {
    const { hasRed, hasYellow } = viewModel.hasRedOrYellowDays;
    void bus.publish(trackedAction(decision));
    if (hasRed) void bus.publish(trackedAction(onRedDay));
    if (hasYellow) void bus.publish(trackedAction(onYellowDay));
  };
  // Tracking comes first, so that the colours are read before the dismissal can change the view
  // model. Unlike accept, this looks at no result: the panels close as soon as the dismissal has
  // finished without throwing.
  const skip = async () => {
    track('RejectAdaptations', 'RejectAdaptationsRedDay', 'RejectAdaptationsYellowDay');
    await viewModel.dismissAdaptation();
    closePanels();
  };
  const trackAndAccept = () => {
    track('AcceptAdaptations', 'AcceptAdaptationsRedDay', 'AcceptAdaptationsYellowDay');
    void accept();
  };
  // Accepting needs a connection, whereas skipping stays possible offline.
  return (
    <SidePanelFooter>
      <SidePanelFooterButton
        type="basic"
        style={styles.skip}
        text={tStr('Skip Adaptations')}
        onPress={() => void skip()}
      />
      <SidePanelFooterButton
        type="primary"
        text={tStr('Accept Adaptations')}
        isDisabled={!isOnline}
        onPress={trackAndAccept}
      />
    </SidePanelFooter>
  );
});

/**
 * The month bar's negative margins cancel the padding of the panel header, so its borders run from
 * edge to edge, and its own padding moves the content back in line.
 */
const styles = StyleSheet.create({
  panel: { flex: 1 },
  days: { flex: 1, backgroundColor: colors.grey1 },
  skip: { paddingHorizontal: 0 },
  room: { height: NAVIGATION_ROOM },
  month: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 12,
    marginHorizontal: -SIDE_PANEL_HEADER_PADDING,
    marginBottom: -SIDE_PANEL_HEADER_PADDING,
    paddingVertical: 8,
    paddingHorizontal: SIDE_PANEL_HEADER_PADDING,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: colors.grey5,
  },
});
