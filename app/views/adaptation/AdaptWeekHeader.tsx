/*
 * Heads a week in the list of adapted days with its hours and its training stress, before and
 * after the adaptation. The loads are worked out from the view model's pairs on each render,
 * together with the deleted workouts that the rider keeps. Both loads are brought into one common
 * shape, Figure, so that a single component can compare, draw and speak either of them.
 */
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { getStartOfWeek, type StoredDay } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { createWeekItem } from '@app/domain/calendar/calendarItems';
import { weekLoads } from '@app/domain/plans/adaptation/adaptPairs';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { WeekCard } from '@app/widgets/calendar-cards/WeekCard';
import { formatWeekDuration, formatWeekDurationForScreenReader } from '@app/widgets/calendar-cards/weekTexts';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

/** How the adaptation changes the hours and the stress of the day's week. */
export const AdaptWeekHeader = observer(function AdaptWeekHeader({ date }: { readonly date: StoredDay }) {
  const { activityPairsGroupedData, deletedWorkoutsToKeep } = useContainer(PlanAdaptationViewModel);
  const { before, after } = weekLoads(activityPairsGroupedData, date, deletedWorkoutsToKeep);
  // Compares whole minutes, so a smaller difference does not show as a change: 90.2 and 90.9
  // minutes both count as 90.
  const hours = ({ duration }: typeof before): Figure => ({
    value: Math.floor(duration.asMinutes()),
    text: formatWeekDuration(duration, '0:00'),
    spoken: formatWeekDurationForScreenReader(duration, '0 hours'),
  });
  // The stress is compared and shown as it comes, without rounding.
  const stress = ({ tss }: typeof before): Figure => ({ value: tss, text: String(tss), spoken: `${tss} TSS` });
  return (
    <WeekCard
      item={createWeekItem('', getStartOfWeek(date))}
      renderDurations={() => <Change before={hours(before)} after={hours(after)} label={tStr('Hours')} />}
      renderTss={() => <Change before={stress(before)} after={stress(after)} label="TSS" />}
    />
  );
});

/**
 * The value only decides whether and in which direction something changed. The text is what is
 * drawn, and spoken is what a screen reader says.
 */
interface Figure {
  readonly value: number;
  readonly text: string;
  readonly spoken: string;
}

/**
 * Draws the old figure alone if nothing changed, and otherwise the old one, an arrow and the new
 * one. The image role makes a screen reader take it all as one item, described by the label.
 */
function Change({ before, after, label }: { readonly before: Figure; readonly after: Figure; readonly label: string }) {
  useSubscribeToLanguageChanges();
  const isChanged = before.value !== after.value;
  // Equal values also end up with "increased to", but the direction is used only after a change.
  // From 300 to 280, the English label reads "300 TSS decreased to 280 TSS."
  const direction = before.value > after.value ? tStr('decreased to') : tStr('increased to');
  const spoken = isChanged ? `${before.spoken} ${direction} ${after.spoken}.` : `${after.spoken}.`;
  return (
    <View role="img" aria-label={spoken} style={isTablet ? styles.stacked : styles.row}>
      <View style={styles.row}>
        <BodyText {...small} text={before.text} color="grey9" />
        {isChanged && <Icon name="arrow-tail-thick-right" size={12} color="grey7" />}
        {isChanged && <BodyText {...small} text={after.text} weight="bold" color="grey15" />}
      </View>
      <CapsLabel {...small} text={label} color="grey7" />
    </View>
  );
}

/**
 * Limits how far the system's font size can enlarge these texts, as they share the narrow week
 * card.
 */
const small = { level: 'small', maxFontSizeMultiplier: MAX_TEXT_SCALING_FACTOR_SMALL } as const;

const styles = StyleSheet.create({
  // Beside their labels, the figures would leave no room for the week's number in a tablet's panel.
  stacked: { alignItems: 'flex-end' },
  row: { flexDirection: 'row', alignItems: 'baseline', columnGap: 4 },
});
