import { utcNow } from '@app/core/dates/DateTime';
import { ProgressionId } from '@app/core/enumerations';
import type { activityProgressionTable } from '@app/data/tables/activityTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { SecondaryProgression } from '@app/data/tables/storedRecords';
import type { RideLevelModel } from '../levels/RidegradeEndpoint';

type LevelRecord = RowOf<typeof activityProgressionTable>;

/**
 * How a ride scored in each zone, after its match has changed. The primary zone is the planned workout's, or, for an
 * outside ride that has lost its match, the one in which it was hardest.
 */
export function rematchLevelRecord(
  record: LevelRecord,
  { performance, prescribed }: RideLevelModel,
  isUnmatchedOutside: boolean,
): LevelRecord {
  const { id, memberId, difficultyRating } = record;
  const pool = [...record.secondaryProgressions, record];
  const scoreIn = (zone: ProgressionId) =>
    toScore(
      zone,
      pool.find(({ progressionId }) => progressionId === zone),
    );

  const zone = isUnmatchedOutside ? performance.primary.zone : (prescribed?.primary.zone ?? ProgressionId.Missing);
  const others = [...performance.secondary, performance.primary].filter((level) => level.zone !== zone);
  const secondaryProgressions = others.map((level) =>
    isUnmatchedOutside ? scoreIn(level.zone) : { ...scoreIn(level.zone), keyLevel: level.level },
  );
  return { ...scoreIn(zone), id, memberId, difficultyRating, secondaryProgressions, updated: utcNow() };
}

function toScore(progressionId: ProgressionId, score: Partial<SecondaryProgression> = {}): SecondaryProgression {
  const { keyLevel = 0, levelAfterActivity = 0, levelBeforeActivity = 0, delta = 0, fallBackLevel = 0 } = score;
  const { fallBackProgressionId = ProgressionId.Missing } = score;
  return {
    progressionId,
    keyLevel,
    levelAfterActivity,
    levelBeforeActivity,
    delta,
    fallBackProgressionId,
    fallBackLevel,
  };
}
