import { tStr } from '@app/core/translation/tStr';
import { roundUnits } from '@app/core/units/conversions';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Cursor } from './Cursor';
import { WorkoutTooltip, WorkoutTooltipItem } from './WorkoutTooltip';

export interface Reading {
  readonly label: string;
  readonly value: string;
}

/** Some languages put a space before the per cent sign. */
export const writtenGrade = (percent: number): string =>
  tStr({ id: '{0,number}%', values: { 0: roundUnits(percent, 0) + 0 } });

export interface ReadingsCursorProps {
  /** What a screen reader calls the chart. */
  readonly label: string;
  /** The time is in milliseconds from the start. */
  readonly readingsAt: (time: number) => readonly Reading[];
}

/** A cursor with a tooltip. It keeps its own time, so the chart around it does not render while it moves. */
export const ReadingsCursor = observer(function ReadingsCursor({ label, readingsAt }: ReadingsCursorProps) {
  const [currentTime, setCurrentTime] = useState(0);
  const readings = readingsAt(currentTime);
  return (
    <Cursor
      autoHide
      isDraggable
      isContinuousDrag
      currentTime={currentTime}
      onCurrentTimeChange={setCurrentTime}
      accessibilityLabel={label}
      valueText={readings.map((reading) => `${reading.label} ${reading.value}`).join(', ')}
    >
      <WorkoutTooltip>
        {readings.map((reading) => (
          <WorkoutTooltipItem key={reading.label} {...reading} />
        ))}
      </WorkoutTooltip>
    </Cursor>
  );
});
