/*
 * Draws three pictures as vector graphics on the same panel: devices, a workout and a calendar.
 * The first is made of fixed paths, while the other two are computed from small tables of zones
 * and sizes. Their bars take the colours of the zones from getProgressionColor, so they match
 * other places that use it.
 */
import { colors } from '@app/components/theme/colors';
import { ProgressionId } from '@app/core/enumerations';
import { getProgressionColor } from '@app/widgets/levels/zones';
import type { ReactNode } from 'react';
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';

const { Endurance, Tempo, SweetSpot, Threshold, VO2Max } = ProgressionId;

/**
 * The children draw in a fixed space of 320 by 220, which scales to the size of the container.
 */
function Picture({ children }: { readonly children: ReactNode }) {
  return (
    <Svg viewBox="0 0 320 220" width="100%" height="100%">
      {children}
    </Svg>
  );
}

/**
 * The half unit at each side keeps the outline inside the view box: a stroke of 1 around x = 0.5
 * covers 0 to 1. It has to be drawn first, or it would hide the rest.
 */
const Panel = () => <Rect x={0.5} y={10} width={319} height={200} rx={8} fill={colors.grey3} stroke={colors.grey5} />;

/** A bicycle on a trainer sends its signal to a phone. */
export function DevicesPicture() {
  // The three arcs of the signal share their middle at y = 87 and grow in radius from 12 to 25 and
  // 38. To move the signal, shift them together.
  return (
    <Picture>
      <Panel />
      <G fill="none" strokeWidth={4} strokeLinecap="round" strokeLinejoin="round">
        <Path d="M36 184l24-42l24 42M24 184h190" stroke={colors.grey6} />
        <Circle cx={60} cy={142} r={33} stroke={colors.grey12} />
        <Circle cx={170} cy={147} r={33} stroke={colors.grey12} />
        <Path d="M60 142l33-48h62l-48 56zM107 150L89 82M170 147l-18-65" stroke={colors.red2} />
        <Path d="M79 80h22M152 81h15a8 8 0 0 1 0 16M107 150l8 16h6" stroke={colors.grey14} />
        <Path
          d="M196 78a12 12 0 0 1 0 18M206 69a25 25 0 0 1 0 36M216 60a38 38 0 0 1 0 54"
          stroke={colors.blue4}
          strokeWidth={3}
        />
        <Rect x={242} y={40} width={58} height={104} rx={8} stroke={colors.grey12} strokeWidth={3} />
        <Path d="M252 74h8l5-12l8 22l5-10h12" stroke={colors.red2} strokeWidth={3} />
      </G>
      <Path d="M251 132v-12h8v-20h8v20h8v-20h8v20h8v12z" fill={colors.blue4} />
    </Picture>
  );
}

/** Each step has its width, its height and its zone. */
const STEPS = [
  [14, 40, Endurance],
  [14, 56, Endurance],
  [14, 76, Tempo],
  [12, 40, Endurance],
  [44, 100, SweetSpot],
  [14, 40, Endurance],
  [44, 116, Threshold],
  [14, 40, Endurance],
  [16, 148, VO2Max],
  [12, 40, Endurance],
  [16, 148, VO2Max],
  [12, 40, Endurance],
  [16, 148, VO2Max],
  [38, 34, Endurance],
] as const;

/** The profile of a workout, with the line of the FTP. */
export function WorkoutPicture() {
  // Adds up the widths before a step, from the margin of 20: the fourth begins at 20 + 14 + 14 +
  // 14 = 62. All widths sum to 280, so the profile ends at 300 like the dashed line. That line is
  // 120 above the base, just over the Threshold step of 116 and below the VO2Max steps of 148.
  const leftOf = (index: number) => STEPS.slice(0, index).reduce((left, [width]) => left + width, 20);
  return (
    <Picture>
      <Panel />
      {STEPS.map(([width, height, zone], index) => (
        <Rect
          key={index}
          x={leftOf(index)}
          y={190 - height}
          width={width - 2}
          height={height}
          rx={2}
          fill={getProgressionColor(zone)}
        />
      ))}
      <Path d="M20 70h280" stroke={colors.grey12} strokeDasharray="4 4" />
    </Picture>
  );
}

/**
 * One entry for each day of the week. A null day keeps its empty cell and gets no bar.
 */
const WEEK = [null, VO2Max, Endurance, Threshold, null, SweetSpot, Endurance];
/** Three weeks build up, and the fourth is for recovery. */
const WEEKLY_LOADS = [14, 20, 27, 9];

/** A month of the calendar. */
export function PlanPicture() {
  // Seven cells of 38 in steps of 42 reach from 15 to 305, which leaves equal margins. The bars
  // stand on y = 33 of their cell, so a load of 27 begins at 6.
  return (
    <Picture>
      <Panel />
      {WEEKLY_LOADS.flatMap((load, week) =>
        WEEK.map((zone, day) => (
          <G key={`${week} ${day}`} transform={`translate(${15 + 42 * day} ${25 + 44 * week})`}>
            <Rect width={38} height={38} rx={3} fill={colors.grey4} />
            {zone && <Rect x={6} y={33 - load} width={26} height={load} rx={2} fill={getProgressionColor(zone)} />}
          </G>
        )),
      )}
    </Picture>
  );
}
