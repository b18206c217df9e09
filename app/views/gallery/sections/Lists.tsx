/*
 * Tries `LongList` with rows of unequal heights, one for each day around today. The rows are
 * derived from two pieces of state, the first day and whether day 3 is long, so the buttons change
 * the list by changing state. Only the glide to a distant day goes through the list's handle. A
 * counter shows how often the rider has begun to scroll.
 */
import Button from '@app/components/buttons/Button';
import { LongList, type LongListHandle } from '@app/components/long-list/LongList';
import type { ListRow } from '@app/components/long-list/RowLayout';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

const TODAY = 0;
/**
 * Not itself a row: the length is `LAST_DAY - firstDay`. With the first day at -50 there are 550
 * rows, from -50 to 499.
 */
const LAST_DAY = 500;

const renderDay = ({ key }: ListRow) => (
  <View testID={`day${key}`} style={styles.day}>
    <Button type="basic" size="small" text={`Day ${key}`} />
  </View>
);

export default function Lists() {
  // Null until the list is mounted, hence the `?.` before `jumpTo`.
  const list = useRef<LongListHandle>(null);
  const [firstDay, setFirstDay] = useState(-50);
  const [isDay3Long, setIsDay3Long] = useState(false);
  const [riderScrolls, setRiderScrolls] = useState(0);
  const days = useMemo(
    () =>
      Array.from({ length: LAST_DAY - firstDay }, (_, index) => {
        // The key is the day and not the index. When 50 days are put in front, every index shifts
        // but each existing row keeps its key.
        const day = firstDay + index;
        // Heights repeat as 56, 80 and 104 for days 0, 1 and 2. `Math.abs` keeps that so before
        // today: day -1 gets 80, whereas `-1 % 3` is -1 in JavaScript and would give 32. Day 3
        // grows from 56 to 500 when its button is pressed.
        return { key: day, height: day === 3 && isDay3Long ? 500 : 56 + (Math.abs(day) % 3) * 24 };
      }),
    [firstDay, isDay3Long],
  );
  // Used by both the button and the refresh gesture. The updater form counts from the latest
  // state, so two quick calls add 100 days and not 50.
  const addEarlierDays = () => setFirstDay((day) => day - 50);
  return (
    <Specimens title="LongList" stacked>
      <View style={styles.frame}>
        <LongList
          ref={list}
          testID="longList"
          rows={days}
          renderRow={renderDay}
          initialRowKey={TODAY}
          onRiderScroll={(isScrolling) => isScrolling && setRiderScrolls((count) => count + 1)}
          onRefresh={addEarlierDays}
        />
      </View>
      <BodyText level="small" testID="riderScrolls" text={`Scrolls by the rider: ${riderScrolls}`} />
      <Button size="small" text="Add earlier days" onPress={addEarlierDays} />
      <Button size="small" text="Add to day 3" onPress={() => setIsDay3Long(true)} />
      <Button size="small" text="Glide to day 300" onPress={() => list.current?.jumpTo(300, { isAnimated: true })} />
    </Specimens>
  );
}

const styles = StyleSheet.create({
  frame: { height: 280, backgroundColor: colors.grey2 },
  day: { flex: 1, alignItems: 'flex-start', justifyContent: 'center', borderTopWidth: 1, borderTopColor: colors.grey5 },
});
