/*
 * Turns the member's cached levels into chart rows, and tells a component when the levels it shows
 * have changed. The rows from the first hook can be handed to the second, which compares them as
 * one string.
 */
import { ProgressionId } from '@app/core/enumerations';
import { roundRungmark } from '@app/core/training/levels';
import { Roles } from '@app/domain/member/Roles';
import { useMemberRoles } from '@app/domain/member/useMemberRoles';
import { useState } from 'react';
import type { ZoneLevelRow } from './levelChartRows';
import { useProgressionOrder, useRungmarks } from './levelHooks';
import { getProgressionNameFromId } from './zones';

/** The member's present levels as the rows of a chart. The calling component must be an observer. */
export function useProgressionChartLevels(): { readonly chartLevels: ZoneLevelRow[]; readonly loading: boolean } {
  const { cyclingLevels, loading } = useRungmarks();
  const hasSprint = !useMemberRoles().has(Roles.RidegradesV2EarlyAccess, { admin: false });
  const zones = useProgressionOrder().filter((zone) => hasSprint || zone !== ProgressionId.Sprint);
  const chartLevels = zones.map((id) => {
    const level = cyclingLevels.find((each) => each.id === id);
    // The default covers a zone for which the member has no level, which is charted at 0. Without
    // a previous level the initial one equals the current one, so no change appears.
    const labelled = (value = 0) => ({ label: getProgressionNameFromId(id) ?? '', value: roundRungmark(value) });
    return {
      id,
      current: labelled(level?.rungmark),
      initial: labelled(level?.previousLevel ?? level?.rungmark),
      projected: null,
      changeEvent: level?.getSnapshot() ?? null,
    };
  });
  return { chartLevels, loading };
}

/** Tells whether any level differs from the first levels that the component showed. */
export function useWatchRungmarkChange(levels: readonly ZoneLevelRow[]): boolean {
  const shown = levels.map(({ id, current }) => `${id}:${current.value}`).join();
  const [first, setFirst] = useState<string | null>(null);
  // Setting state while rendering is allowed here because the null check lets it happen only once.
  // Waiting for a level above 0 keeps the zeros shown during loading from becoming the baseline,
  // which would report their replacement as a change.
  if (first === null && levels.some(({ current }) => current.value > 0)) setFirst(shown);
  return first !== null && first !== shown;
}
