/*
 * Draws the phases as small bar charts of weekly load, one for each phase box and all three in a
 * row for the blueprint. Both pictures use the same Weeks component at different heights, so a
 * phase has the same shape and colour in each.
 */
import { colors } from '@app/components/theme/colors';
import type { CategoryType } from '@app/navigation/routes';
import Svg, { G, Path, Rect } from 'react-native-svg';
import { tssChartColors } from '../overview/chart/tssChartLayout';

/** The weekly load that is typical of each phase, in per cent: it rises for three weeks, and the fourth recovers. */
const PHASES: Record<CategoryType, { readonly color: string; readonly loads: readonly number[] }> = {
  base: { color: tssChartColors.base, loads: [34, 42, 50, 26, 48, 56, 64, 32] },
  build: { color: tssChartColors.build, loads: [64, 73, 82, 40, 80, 90, 100, 46] },
  specialty: { color: colors.red, loads: [80, 86, 92, 44, 86, 80, 56, 34] },
};

const WEEK_WIDTH = 10;
const PHASE_WIDTH = 8 * WEEK_WIDTH;

/**
 * Loads are per cent of the height, and y grows downwards in SVG, so each bar starts at the
 * remainder. At height 32 a load of 50 gives y 16 and height 16. Weeks 3 and 7, counted from 0,
 * are the paler recovery weeks.
 */
function Weeks({ phase, height }: { readonly phase: CategoryType; readonly height: number }) {
  const { color, loads } = PHASES[phase];
  return loads.map((load, week) => (
    <Rect
      key={week}
      x={week * WEEK_WIDTH}
      y={height * (1 - load / 100)}
      width={WEEK_WIDTH - 3}
      height={(height * load) / 100}
      rx={1.5}
      fill={color}
      fillOpacity={week % 4 === 3 ? 0.45 : 1}
    />
  ));
}

export function PhasePicture({ phase }: { readonly phase: CategoryType }) {
  return (
    <Svg aria-hidden width={PHASE_WIDTH} height={32}>
      <Weeks phase={phase} height={32} />
    </Svg>
  );
}

/**
 * The half pixel puts a line of width 1 exactly on one pixel column. Fifteen lines run from 10.5
 * to 290.5.
 */
const rules = (count: number, rule: (offset: number) => string) =>
  Array.from({ length: count }, (_, index) => rule(10.5 + index * 20)).join('');
const GRID = rules(15, (x) => `M${x} 0V200`) + rules(10, (y) => `M0 ${y}H300`);

/** A season on squared paper: the three phases, and the fitness that they build up to the flag of a race. */
export function BlueprintPicture() {
  // The phases start at x 22, 102 and 182 and stand on y 180, so the last one ends just before the
  // flagpole at 268.
  return (
    <Svg aria-hidden width={300} height={200}>
      <Path d={GRID} stroke={colors.blue} strokeOpacity={0.22} />
      {(['base', 'build', 'specialty'] as const).map((phase, index) => (
        <G key={phase} transform={`translate(${22 + index * PHASE_WIDTH} 80)`}>
          <Weeks phase={phase} height={100} />
        </G>
      ))}
      <Path d="M22 128C80 118 120 76 165 64S235 52 268 50" fill="none" stroke={colors.grey15} strokeDasharray="4 4" />
      <Path d="M268 180V20" stroke={colors.grey15} strokeWidth={2} strokeLinecap="round" />
      <Path d="M269 20h24l-7 9l7 9h-24z" fill={colors.red2} />
    </Svg>
  );
}
