/*
 * Finds the rides and runs whose picture stamp is absent or too old, draws their pictures and
 * stamps them. The action only names two commands. Both take their control flow from a shared base
 * class, which reads the list once, works through it page by page and calls back into the subclass
 * to query, draw and stamp. The stamp is written last, so it doubles as the record of what is
 * done: a row without a fresh one is selected again by the next run.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { ticksFromMilliseconds } from '@app/core/dates/ticks';
import { ActivityType } from '@app/core/enumerations';
import { paginate } from '@app/core/tools/collections';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import {
  type ImageOptions,
  type PicturedActivity,
  type PicturedRide,
  RideImageService,
} from '@app/domain/pictures/RideImageService';
import { EARLIEST_IMAGE_STAMP } from '@app/domain/pictures/StoredPictures';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { SyncActionName } from '@app/domain/sync/ISyncService';
import { CatalogSyncAction } from '../commands/CatalogSyncAction';
import { Command } from '../commands/Command';

/** Bounds the ride files in memory and the map requests in flight. */
const PAGE_SIZE = 5;
/**
 * A comparison with NULL is not true in SQL, hence the separate test for rows without a stamp. The
 * placeholder comes last in both queries, so EARLIEST_STAMP must stay last in their parameters.
 */
const NEEDS_IMAGES = `(imagesLastGenerated IS NULL OR imagesLastGenerated < ?)`;
const EARLIEST_STAMP = ticksFromMilliseconds(EARLIEST_IMAGE_STAMP);

/** Makes every missing picture. */
export class ImageGenerationAction extends CatalogSyncAction {
  readonly name = SyncActionName.ImageGeneration;

  protected catalog() {
    return [WorkoutRecordImagesCommand, ActivityImagesCommand];
  }
}

abstract class ImagesCommand<Row extends { readonly id: string }> extends Command {
  protected readonly images = this.container.get(RideImageService);

  protected abstract query(): Promise<Row[]>;
  protected abstract draw(row: Row, options: ImageOptions): Promise<void>;
  /** Writes the stamp alone, since the rider may have edited the row meanwhile. */
  protected abstract stamp(id: string): Promise<unknown>;

  /**
   * Twelve rows are handled as pages of 5, 5 and 2, and a page begins when every row of the one
   * before has settled. The list is not read again, so a failed row is not retried within the same
   * run.
   */
  async execute(signal: AbortSignal): Promise<void> {
    for (const page of paginate(await this.query(), PAGE_SIZE)) {
      await Promise.all(page.map((row) => this.makePictures(row, signal)));
      // makePictures swallows the abort as well. Without this check a cancelled command would end
      // as if it had finished.
      signal.throwIfAborted();
    }
  }

  /** A row that fails stays on the list for the next run, and does not stop the others. */
  private async makePictures(row: Row, signal: AbortSignal): Promise<void> {
    // The drawing gets this function as its scheduler, so any step that waits on it also ends
    // after an abort.
    const wait = () => this.wait().then(() => signal.throwIfAborted());
    try {
      await wait();
      await this.draw(row, { signal, scheduler: { wait } });
      await this.stamp(row.id);
    } catch (failure) {
      if (!signal.aborted) this.log('could not make the pictures of', row.id, failure);
    }
  }
}

/** Covers the rides of every member of the device, newest first. */
class WorkoutRecordImagesCommand extends ImagesCommand<PicturedRide> {
  protected async query(): Promise<PicturedRide[]> {
    // Newest first means that an interrupted run has dealt with the latest rides.
    const rows = await this.context.connection.readStatement(
      `SELECT id, isOutside, ftp FROM WorkoutRecord WHERE ${NEEDS_IMAGES} ORDER BY dateTime DESC`,
      [EARLIEST_STAMP],
    );
    return rows.map(({ id, isOutside, ftp }) => ({ id: String(id), isOutside: !!isOutside, ftp: Number(ftp) }));
  }

  protected draw(ride: PicturedRide, options: ImageOptions): Promise<void> {
    return this.images.redraw(ride, options);
  }

  protected async stamp(id: string): Promise<void> {
    const stamped = { id, imagesLastGenerated: utcNow() };
    // Nothing is published when the update reports that it changed nothing.
    if (!(await this.container.get(WorkoutRecordRepository).update(stamped, undefined, true))) return;
    // A trigger copies the stamp to the ride's activity, but does not notify open screens.
    this.context.dbContext.cyclingActivities.publishEntitiesSaved([stamped]);
  }
}

/** Covers runs. A ride's pictures are made for its record. */
class ActivityImagesCommand extends ImagesCommand<PicturedActivity> {
  protected async query(): Promise<PicturedActivity[]> {
    // The left join keeps runs that have no RunningActivity row; their start location is then
    // null.
    const rows = await this.context.connection.readStatement(
      `SELECT id, isExternal, startLocation FROM Activity LEFT JOIN RunningActivity USING (id)
       WHERE memberId = ? AND type = ? AND ${NEEDS_IMAGES} ORDER BY dateTime DESC`,
      [this.member.id, ActivityType.Running, EARLIEST_STAMP],
    );
    return rows.map(({ id, isExternal, startLocation }) => ({
      id: String(id),
      type: ActivityType.Running,
      isExternal: !!isExternal,
      runningActivity: { startLocation: startLocation ? String(startLocation) : null },
    }));
  }

  protected async draw(activity: PicturedActivity, options: ImageOptions): Promise<void> {
    // This runs inside the try block of makePictures, so a read that rejects costs only this run
    // its pictures.
    const data = await this.container.get(ActivityDataService).readData(activity.id);
    await this.images.generateActivityImages(activity, data, options);
  }

  protected stamp(id: string): Promise<boolean> {
    return this.context.dbContext.activities.update({ id, imagesLastGenerated: utcNow() }, undefined, true);
  }
}
