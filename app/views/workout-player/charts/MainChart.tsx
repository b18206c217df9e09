/*
 * Draws the whole course as a live chart and lays a cursor over it. Drags and other changes of the
 * cursor go to the view model's cursor object, which also decides whether the cursor can be
 * dragged and whether an undo button goes along with it.
 */
import { TouchTarget } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { millisecondsToSeconds } from '@app/core/units/conversions';
import { useChart } from '@app/widgets/charts/Chart';
import { Cursor, useCursorPosition } from '@app/widgets/charts/Cursor';
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet } from 'react-native';
import { EXTEND_BUTTON_HEIGHT, type PlayerProps } from '../layout/playerFrame';
import { toAccessibilityDuration } from '../stats/spokenDuration';
import { LiveChart } from './LiveChart';

/** The whole course, with the cursor by which the rider seeks while the ride is paused. */
export const MainChart = observer(function MainChart({ viewModel }: PlayerProps) {
  // Without a course the span is [0, 0].
  const end = viewModel.controller.course?.lastTickToDisplay ?? 0;
  return (
    <LiveChart viewModel={viewModel} span={[0, end]} testID="mainChart">
      <SeekCursor viewModel={viewModel} />
    </LiveChart>
  );
});

const SeekCursor = observer(function SeekCursor({ viewModel }: PlayerProps) {
  // Leaves before the current time is read, so the passing seconds do not render this component in
  // the background.
  if (viewModel.isBackgrounded) return null;
  const { cursor } = viewModel;
  const { currentTime } = viewModel.readings;
  // The chart counts in milliseconds and a seek in seconds: a drag to 90000 requests second 90. A
  // change that is not part of a drag is passed on in milliseconds. The position is given as a
  // spoken duration only while the cursor can be dragged.
  return (
    <Cursor
      currentTime={currentTime}
      isDraggable={cursor.isCursorDraggable}
      isContinuousDrag
      onDragStart={() => cursor.handleCursorDragStart()}
      onCurrentTimeChange={(time, isDragging) =>
        isDragging ? cursor.onRequestSeek(millisecondsToSeconds(time), true) : cursor.handleCurrentTimeChange(time)
      }
      accessibilityLabel={tStr('Position in the workout')}
      valueText={cursor.isCursorDraggable ? toAccessibilityDuration(millisecondsToSeconds(currentTime)) : undefined}
      testID="seekCursor"
      independentChildren={
        cursor.showCursorUndo && (
          <CursorUndo direction={cursor.seekIconDirection} onPress={() => cursor.handleCursorUndoPress()} />
        )
      }
    />
  );
});

const UNDO_SIDE = 32;

interface CursorUndoProps {
  readonly direction: 'backward' | 'forward';
  readonly onPress: () => void;
}

/** Takes the cursor back to where the ride would go on. It follows the cursor without ever leaving the chart. */
function CursorUndo({ direction, onPress }: CursorUndoProps) {
  // This component is not an observer like its neighbours, so it subscribes by itself to get its
  // label in a new language.
  useSubscribeToLanguageChanges();
  const { width } = useChart();
  // Maps 0 to width onto 0 to width - 32. On a chart 400 wide, a cursor at 0, 200 or 400 puts the
  // button at 0, 184 or 368, and at the last its right edge meets the chart's.
  const left = (useCursorPosition() / width) * (width - UNDO_SIDE);
  return (
    <Pressable
      role="button"
      aria-label={tStr('Undo')}
      testID="cursorUndo"
      onPress={onPress}
      style={[styles.undo, { left }]}
    >
      <TouchTarget />
      <Icon
        name={direction === 'backward' ? 'arrow-tail-thick-left' : 'arrow-tail-thick-right'}
        color="grey1"
        allowFontScaling={false}
      />
    </Pressable>
  );
}

/**
 * The top offset leaves 8 points below the height of the extend button, and a radius of half the
 * side makes the undo button round.
 */
const styles = StyleSheet.create({
  undo: {
    position: 'absolute',
    top: EXTEND_BUTTON_HEIGHT + 8,
    width: UNDO_SIDE,
    height: UNDO_SIDE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: UNDO_SIDE / 2,
    borderWidth: 2,
    borderColor: colors.yellow2,
    backgroundColor: colors.yellow1,
  },
});
