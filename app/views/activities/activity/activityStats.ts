/*
 * Turns an activity and its recording into the labelled figures of the stats grid. A few entries
 * are common to all sports, and between them stand those of runEntries or otherEntries, which
 * differ in source, unit and rounding. Values that come to zero mostly become null or dashes, so
 * that something unmeasured does not look like a measured zero. Units follow the member's choice,
 * except where isShownMetric decides otherwise.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { durationAsTime } from '@app/core/units/clockTexts';
import { kilometersToMiles, roundUnits } from '@app/core/units/conversions';
import { Distance } from '@app/core/units/Distance';
import { falsyDashes, Format, speedToPace } from '@app/core/units/Format';
import { Speed } from '@app/core/units/Speed';
import type { Activity } from '@app/data/entities/Activity';
import { type ActivityFileModel, highest } from '@app/formats/activity-file/ActivityFileModel';
import type { ActivitySummary } from '@app/formats/activity-file/activitySummary';
import type { StatEntry } from '../StatsGrid';
import { cadenceFactor, isShownMetric, paceUnit } from './sportUnits';

/**
 * Everything the entries are computed from. The summary must come from the same model, because
 * some figures are read from one and some from the other.
 */
export interface StatsSource {
  readonly activity: Pick<Activity, 'type' | 'distance' | 'activeDuration'>;
  readonly model: ActivityFileModel;
  readonly summary: ActivitySummary;
  readonly tss: number | null;
  /** The member's choice. */
  readonly isMetric: boolean;
}

export function getActivityStatEntries(source: StatsSource): StatEntry[] {
  const { activity, model, summary, tss, isMetric } = source;
  // The recording counts in seconds, the duration in milliseconds: 90 becomes 90000. A recorded
  // duration of 0 or none at all gives way to the activity's own.
  const duration = model.activeDuration ? durationOf(1000 * model.activeDuration) : activity.activeDuration;
  // Rounded before the zero check below, so a gain of 0.4 m becomes 0 and then null instead of
  // showing as a climb.
  const gain = Math.round(Distance.fromMeters(summary.elevationGain).distance('m-ft', isMetric));
  // runEntries and otherEntries both give seven entries in matching order, so each figure keeps
  // its place in the grid whatever the sport.
  return [
    { label: tStr('Duration'), data: durationAsTime(duration) },
    ...(activity.type === ActivityType.Running ? runEntries(source) : otherEntries(source)),
    { label: tStr('Elev. Gain'), data: gain || null, unit: isMetric ? tStr('m') : tStr('ft') },
    { label: tStr('Power'), data: summary.power.avg || null },
    { label: tStr('Max Power'), data: summary.power.max || null },
    { label: tStr('TSS'), data: Math.round(tss ?? 0) || null },
  ];
}

const distanceUnit = (isMetric: boolean) => (isMetric ? tStr('km') : tStr('miles'));

/**
 * The distance of a run comes from the activity, in kilometres, and not from the recording, so it
 * is still there when the recording failed to load. 10 km reads 6.21 for a member who uses miles.
 */
function runEntries({ activity, summary: { speed, heartRate, cadence }, isMetric }: StatsSource): StatEntry[] {
  const km = activity.distance ?? 0;
  // Pace is the inverse of speed, so a speed of 0 has no pace and is passed on as null.
  const pace = (mps: number) => ({ data: mps ? speedToPace(mps, isMetric) : null, unit: paceUnit(isMetric) });
  // The summary holds cadence as recorded; the factor for the sport is applied here, on display.
  // The chart does the same to its points through cadenceFactor, so both show the same count.
  const steps = cadenceFactor(activity.type);
  return [
    {
      label: tStr('Distance'),
      data: roundUnits(isMetric ? km : kilometersToMiles(km), 2),
      unit: distanceUnit(isMetric),
    },
    { label: tStr('Pace'), ...pace(speed.avg) },
    { label: tStr('Max Pace'), ...pace(speed.max) },
    { label: tStr('HR'), data: falsyDashes(heartRate.avg) },
    { label: tStr('Max HR'), data: falsyDashes(heartRate.max) },
    { label: tStr('Cadence'), data: falsyDashes(steps * cadence.avg) },
    { label: tStr('Max Cad'), data: falsyDashes(steps * cadence.max) },
  ];
}

/**
 * The rest parameter keeps the member's choice under member.isMetric, apart from the local
 * isMetric that the entries use.
 */
function otherEntries({ activity: { type }, model, summary, ...member }: StatsSource): StatEntry[] {
  const { heartRate, cadence } = summary;
  const { laps = [] } = model;
  const isSwim = type === ActivityType.Swimming;
  // The sport and the recording can have a say in the unit. Everything below must use this value
  // and not the member's choice, or numbers and units would disagree.
  const isMetric = isShownMetric(type, model, member.isMetric);
  // Laps come first: two of 400 m and 600 m give 1000 m, whatever the summary says. The summary's
  // distance is used only if the laps add up to 0 or there are none.
  const metres = sumBy(laps, (lap) => lap.distance) || summary.distance;
  const distance = Distance.fromMeters(metres, isMetric).distance(isSwim ? 'm-yd' : 'km-mi');
  const poolUnit = isMetric ? tStr('meters') : tStr('yards');
  // Gives number and unit together, so a swimmer's pace cannot end up beside a unit of speed. A
  // speed that rounds to 0.0 becomes null.
  const speedOf = (mps: number) => {
    const speed = Speed.fromMps(mps, isMetric);
    if (!isSwim)
      return { data: roundUnits(speed.speed('kph-mph'), 1) || null, unit: Format.speedUnit('kph-mph', isMetric) };
    const pace = Format.speed(speed).speed('sec-per-m-y', { units: false });
    // Without this check a missing speed would be written out as a pace.
    return { data: speed.has ? pace : null, unit: Format.speedUnit('sec-per-m-y', isMetric) };
  };
  // The average speed comes from the summary but the maximum from the laps. The stroke entries
  // remain in the list for other sports, with null as data, to keep the grid's layout.
  return [
    {
      label: tStr('Distance'),
      data: roundUnits(distance, 1) || null,
      unit: isSwim ? poolUnit : distanceUnit(isMetric),
    },
    { label: isSwim ? tStr('Pace') : tStr('Speed'), ...speedOf(summary.speed.avg) },
    { label: isSwim ? tStr('Max Pace') : tStr('Max Speed'), ...speedOf(highest(laps, 'maxSpeed')) },
    { label: tStr('HR'), data: heartRate.avg || null },
    { label: tStr('Max HR'), data: heartRate.max || null },
    { label: tStr('Stroke Rate'), data: (isSwim && cadence.avg) || null },
    { label: tStr('Max Stroke Rate'), data: (isSwim && cadence.max) || null },
  ];
}
