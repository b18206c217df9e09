/*
 * Lays the rows out in a scroll view whose height follows from their number, then scrolls and
 * moves the focus once, on mounting. A single index, that of the selected row or else of
 * `opensAt`, decides both the scroll offset and which row is focusable. The arithmetic assumes
 * that each row is `pickerItemHeight` high.
 */
import { useContainer } from '@app/core/container/useContainer';
import { focusChoice, moveBetweenChoices } from '@platform/focus/choices';
import { observer } from 'mobx-react-lite';
import { cloneElement, type ReactElement, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { UIStore } from '../screen-info/UIStore';
import { safeArea } from '../theme/safeArea';
import { PICKER_MAX_HEIGHT_RATIO, PICKER_TITLE_HEIGHT } from './Picker';
import { PICKER_ITEM_HEIGHT, type PickerItemProps, type PickerValue } from './PickerItem';

export interface BasicPickerWrapperProps {
  readonly rows: readonly ReactElement<PickerItemProps>[];
  /** The choice in the middle of the list while none is selected. */
  readonly opensAt?: PickerValue;
  readonly pickerItemHeight?: number;
  readonly title?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
  readonly isMenu?: boolean;
}

/**
 * Cloned into a row, these props override the `radio` role and the checked state that PickerItem
 * sets, since a command is never the chosen one.
 */
const COMMAND = { role: 'menuitem', 'aria-checked': undefined } as const;

/** The choices of a picker. It opens on the chosen one. The arrow keys move between them, and so does typing a name. */
export const BasicPickerWrapper = observer(function BasicPickerWrapper(props: BasicPickerWrapperProps) {
  const { rows, opensAt, pickerItemHeight = PICKER_ITEM_HEIGHT, title, style, testID, isMenu = false } = props;
  const list = useRef<View>(null);
  const scroller = useRef<ScrollView>(null);
  const screenHeight = useContainer(UIStore).screenInfo.dimensions.height;

  // Half a row more shows that nothing follows.
  const extra = pickerItemHeight === PICKER_ITEM_HEIGHT ? 0.5 : 1;
  // Three rows of 48 give 3.5 * 48 = 168; three rows of 60 give 4 * 60 = 240.
  const height = (rows.length + extra) * pickerItemHeight;
  // The same limit that Picker sets for its panel, less the title bar: on a screen 800 high, 464 -
  // 52 = 412.
  const room = screenHeight * PICKER_MAX_HEIGHT_RATIO - PICKER_TITLE_HEIGHT;
  // The inset is known only to CSS, hence a `calc` string, and the cast because the style type
  // expects a number.
  const maxHeight = `calc(${room}px - env(safe-area-inset-bottom))` as unknown as number;

  const chosen = rows.findIndex((row) => row.props.isSelected);
  // Stays -1 when no row matches. Then nothing scrolls, and the first row is the focusable one.
  const entry = chosen >= 0 ? chosen : rows.findIndex((row) => row.props.value === opensAt);
  const showChosen = useEffectEvent(() => {
    // For row 10 of 20 at 48 each and a room of 412, the row's middle is at 504 and half the
    // visible height is 206, so the list scrolls to 298. Near the top the result is negative and
    // becomes 0.
    const inTheMiddle = (entry + 0.5) * pickerItemHeight - Math.min(height, room) / 2;
    if (entry >= 0) scroller.current?.scrollTo({ y: Math.max(0, inTheMiddle), animated: false });
    focusChoice(list.current);
  });
  // A layout effect runs before the browser paints, so the list is not seen jumping. The empty
  // dependencies keep later renders from scrolling it away under the user.
  useLayoutEffect(() => showChosen(), []);

  return (
    <ScrollView ref={scroller} testID={testID} style={[{ height, maxHeight }, style]}>
      <View
        ref={list}
        role={isMenu ? 'menu' : 'radiogroup'}
        aria-label={title}
        onKeyDown={moveBetweenChoices}
        style={safeArea('Bottom')}
      >
        {rows.map((row, index) =>
          cloneElement(row, { ...(isMenu && COMMAND), focusable: index === Math.max(0, entry) }),
        )}
      </View>
    </ScrollView>
  );
});
