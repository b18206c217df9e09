/*
 * Draws the banners for calendar messages: a mark for success or error beside a title. Message is
 * the common inner part, and CalendarMessage puts it in a row that cannot be pressed.
 * AddedToCalendar adds a label and an action that opens the calendar at the given date, and falls
 * back to CalendarMessage when the calendar is already the top-level route.
 */
import { useContainer } from '@app/core/container/useContainer';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { CircleCheckmark } from '../feedback/CircleCheckmark';
import { ErrorIcon } from '../feedback/ErrorIcon';
import { BodyText } from '../text/BodyText';
import { BannerRow } from './BannerRow';

export interface CalendarMessageProps {
  readonly title: string;
  readonly isError?: boolean;
  readonly testID?: string;
}

function Message({ title, isError = false, testID }: CalendarMessageProps) {
  // Both marks take the same size and style, so the layout does not depend on the choice.
  const Mark = isError ? ErrorIcon : CircleCheckmark;
  return (
    <View style={styles.message}>
      <Mark size={16} style={styles.mark} />
      <BodyText
        level="micro"
        color="white"
        weight="semibold"
        numberOfLines={2}
        maxFontSizeMultiplier={1.2}
        text={title}
        testID={testID}
        style={styles.text}
      />
    </View>
  );
}

export function CalendarMessage(props: CalendarMessageProps) {
  return (
    <BannerRow>
      <Message {...props} />
    </BannerRow>
  );
}

export interface AddedToCalendarProps extends CalendarMessageProps {
  readonly firstRelevantDate: StoredDay;
}

/** Leads to the calendar, unless the rider is there. */
export const AddedToCalendar = observer(function AddedToCalendar({
  firstRelevantDate,
  ...message
}: AddedToCalendarProps) {
  const navigation = useContainer(NavigationService);
  // Checked while rendering, not when the banner is requested. The hook above has to stay before
  // this return, so that it runs on each render.
  if (navigation.currentTopLevelRouteName === ROUTES.CALENDAR) return <CalendarMessage {...message} />;
  const view = () => navigation.navigateToRootRoute(ROUTES.CALENDAR, { initialFocusDate: firstRelevantDate });
  // There are two test ids: the row has its own, and the caller's testID travels in message to the
  // title text.
  return (
    <BannerRow testID="viewOnCalendarButton" onAction={view} style={styles.ends}>
      <Message {...message} />
      <BodyText
        level="micro"
        color="white"
        maxFontSizeMultiplier={1.2}
        text={tStr('View on Calendar')}
        style={styles.action}
      />
    </BannerRow>
  );
});

const styles = StyleSheet.create({
  ends: { justifyContent: 'space-between' },
  message: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  mark: { marginRight: 8 },
  // Two lines fit into the banner.
  text: { flexShrink: 1, lineHeight: 14 },
  action: { marginLeft: 16 },
});
