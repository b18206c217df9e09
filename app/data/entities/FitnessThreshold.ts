/*
 * Compares an FTP with its predecessor in the set's list of loaded entities, so the result depends
 * on what is loaded and on the list's order.
 */
import { getFtpChangePercentage } from '@app/core/training/ftpChange';
import { type DomainEntity, entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { fitnessThresholdTable } from '../tables/levelTables';

type Row = RowOf<typeof fitnessThresholdTable>;

export class FitnessThreshold extends entityOf<Row>() {
  /** The change from the previous FTP among those that are loaded. */
  get percentChange(): number | undefined {
    const thresholds = this._dbSet.entitiesSortedByUpdated as readonly (DomainEntity & Row)[];
    // The first entry looks up index -1 and one that is not in the list index -2; both give
    // undefined, which is then returned.
    const previous = thresholds[thresholds.findIndex(({ id }) => id === this.id) - 1];
    return previous && getFtpChangePercentage(previous.value, this.value);
  }
}
