/*
 * Offers the search field of the workout library, with a lens while it is empty and a clear button
 * once it holds text. The query lives in the filter service: typing writes it there, and the
 * observer renders the field from it. The placeholder comes from the list's count, or is a plain
 * word while a team is being chosen. The field itself keeps no more than its focus, which draws
 * the border.
 */
import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { StyledTextInput } from '@app/components/inputs/StyledTextInput';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Keyboard, StyleSheet, type TextInputKeyPressEvent, View } from 'react-native';
import { WorkoutsFilterService } from './query/WorkoutsFilterService';
import { WorkoutsListService } from './query/WorkoutsListService';

/** The library's search field. While it is empty, it tells how many workouts the list holds. */
export const LibrarySearchInput = observer(function LibrarySearchInput({
  isInPanel = false,
}: {
  /**
   * Changes the look alone: a darker or lighter ground and a fixed text size. The search behaves
   * the same in both places.
   */
  readonly isInPanel?: boolean;
}) {
  // The service is the single source of the text, so a query set or cleared elsewhere shows up in
  // the field too.
  const search = useContainer(WorkoutsFilterService);
  const { totalAvailableRecords } = useContainer(WorkoutsListService);
  const { isChoosingTeam } = useContainer(WorkoutsNavigationStateService);
  const click = useClick();
  const [isFocused, setIsFocused] = useState(false);
  // The list of teams counts no workouts.
  const placeholder = isChoosingTeam
    ? tStr('Search')
    : totalAvailableRecords === 1
      ? tStr('Search 1 Workout')
      : tStr({ id: 'Search {0} Workouts', values: { 0: totalAvailableRecords } });

  // The button also puts the keyboard away, whereas clearing by Escape leaves the field ready for
  // new text.
  const clear = click('close', () => {
    Keyboard.dismiss();
    search.setQuery('');
  });
  /** The first Escape empties the field, and the next one is Back. */
  const clearByEscape = (event: TextInputKeyPressEvent) => {
    // The cast reaches isComposing, a property of the browser's keyboard event that React Native's
    // type does not declare. Where an event lacks it, the value is undefined and counts as not
    // composing.
    const { key, isComposing } = event.nativeEvent as unknown as KeyboardEvent;
    // During composition, Escape belongs to the input method and must not wipe the query. With an
    // empty query the event is left untouched, so that it can still act as Back.
    if (key !== 'Escape' || isComposing || search.query === '') return;
    // Marks this Escape as used up by the field, so it has to come after the checks that let other
    // keys through.
    event.preventDefault();
    search.setQuery('');
  };
  return (
    <View
      accessibilityRole="search"
      style={[styles.field, isInPanel && styles.fieldInPanel, isFocused && styles.focused]}
    >
      <StyledTextInput
        role="searchbox"
        testID="searchBar"
        accessibilityLabel={search.query || placeholder}
        autoCorrect={false}
        spellCheck={false}
        returnKeyType="search"
        placeholder={placeholder}
        value={search.query}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        onChangeText={(text) => search.setQuery(text)}
        onKeyPress={clearByEscape}
        style={[styles.input, isInPanel && styles.inputInPanel]}
      />
      {search.query === '' ? (
        <View style={styles.lens}>
          <Icon name="search" size={14} color="grey7" />
        </View>
      ) : (
        <AnimateOpacity>
          <Button type="basic" size="small" icon="close" accessibilityLabel={tStr('Clear Search')} onPress={clear} />
        </AnimateOpacity>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  field: {
    flex: 1,
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: 6,
    backgroundColor: colors.grey3,
  },
  fieldInPanel: { backgroundColor: colors.grey1 },
  focused: { borderColor: colors.grey9 },
  input: { alignSelf: 'stretch' },
  inputInPanel: { fontSize: 14 },
  lens: { marginRight: 10 },
});
