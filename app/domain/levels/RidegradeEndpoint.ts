/*
 * Fetches the difficulty of workouts and rides per zone, and defines the shapes those answers
 * take. The endpoint asks for camel-case keys itself. Where another answer embeds a ride's levels
 * in Pascal case, `mapServerRideLevelModelToApp` converts them into the same `RideLevelModel`, so
 * callers handle one form.
 */
import { Endpoint } from '@app/api/Endpoint';
import type { ProgressionId } from '@app/core/enumerations';

/** How hard a workout or a ride is in one zone. */
export interface Level {
  readonly level: number;
  readonly zone: ProgressionId;
  readonly zonePercentage: number;
  readonly isPrimary: boolean;
}

export interface WorkoutLevels {
  readonly primary: Level;
  readonly secondary: readonly Level[];
}

export interface RideLevels extends WorkoutLevels {
  readonly primaryRaw: Level;
  readonly secondaryRaw: readonly Level[];
}

export interface RideLevelModel {
  /** The levels of the workout that was ridden, if there was one. */
  readonly prescribed?: RideLevels | null;
  readonly performance: RideLevels;
}

export class RidegradeEndpoint extends Endpoint {
  readonly path = 'v1/ridegrade';

  /** Null for a workout without targets. */
  async getRidegrade(workoutId: number, signal?: AbortSignal): Promise<WorkoutLevels | null> {
    const url = `${this.path}/workout-difficulty?workoutId=${workoutId}`;
    return (await this.client.get<WorkoutLevels | null>(url, { camelCase: true, signal })).data;
  }

  async getRideLevel(workoutRecordId: string, signal?: AbortSignal): Promise<RideLevelModel> {
    // Ride ids are strings, so they are encoded to keep characters such as `&` from breaking the
    // query. The numeric workout id above needs no encoding.
    const url = `${this.path}/ride-difficulty?workoutRecordId=${encodeURIComponent(workoutRecordId)}`;
    return (await this.client.get<RideLevelModel>(url, { camelCase: true, signal })).data;
  }
}

/**
 * Derived from `Level`, so `zonePercentage` becomes `ZonePercentage` with the same value type. A
 * required field added to `Level` appears here too, and `toLevel` does not compile until it copies
 * it.
 */
type ServerLevel = { readonly [Name in keyof Level as Capitalize<Name>]: Level[Name] };

interface ServerRideLevels {
  readonly Primary: ServerLevel;
  readonly PrimaryRaw: ServerLevel;
  readonly Secondary: readonly ServerLevel[];
  readonly SecondaryRaw: readonly ServerLevel[];
}

/** The form in which answers in Pascal case embed a ride's levels. */
export interface ServerRideLevelModel {
  readonly Prescribed?: ServerRideLevels | null;
  readonly Performance: ServerRideLevels;
}

export function mapServerRideLevelModelToApp({ Prescribed, Performance }: ServerRideLevelModel): RideLevelModel {
  // Spreading null or undefined adds nothing, so a ride without a prescribed workout gets no
  // `prescribed` key at all, rather than a null one.
  return { ...(Prescribed && { prescribed: toRideLevels(Prescribed) }), performance: toRideLevels(Performance) };
}

function toRideLevels({ Primary, PrimaryRaw, Secondary, SecondaryRaw }: ServerRideLevels): RideLevels {
  return {
    primary: toLevel(Primary),
    primaryRaw: toLevel(PrimaryRaw),
    secondary: Secondary.map(toLevel),
    secondaryRaw: SecondaryRaw.map(toLevel),
  };
}

function toLevel({ Level, Zone, ZonePercentage, IsPrimary }: ServerLevel): Level {
  return { level: Level, zone: Zone, zonePercentage: ZonePercentage, isPrimary: IsPrimary };
}
