import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import { FileSystem } from '@app/data/files/FileSystem';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { type Drawing, readDrawing } from '@app/formats/pictures/drawing';
import { removeBackground } from '@app/formats/pictures/svgText';
import { WorkoutRecordImageNeedsGenerating } from '../rides/ActivityDataService';
import { AspectRatio, relativeRideImagePath } from '../rides/rideFilePaths';

export interface PictureOwner {
  readonly id: string;
  readonly imagesLastGenerated: DateTime | null;
}

export type StoredPicture =
  | { readonly kind: 'png'; readonly base64: string }
  /** Without its background, which the frame around it has. */
  | { readonly kind: 'svg'; readonly drawing: Drawing }
  | { readonly kind: 'pending' | 'broken' };

/** An earlier stamp means "to be drawn". That marker is midnight local time, so its value depends on the time zone. */
export const EARLIEST_IMAGE_STAMP = Date.UTC(1901, 0);

function needsImages({ imagesLastGenerated }: Pick<PictureOwner, 'imagesLastGenerated'>): boolean {
  return !imagesLastGenerated || imagesLastGenerated.valueOf() < EARLIEST_IMAGE_STAMP;
}

/** Reads the picture of a ride or activity for display: its map if it has one, else its drawing. */
export class StoredPictures {
  static readonly singleton = true;

  constructor(
    private readonly files = inject(FileSystem),
    private readonly rides = inject(WorkoutRecordRepository),
    private readonly context = inject(DbContext),
    private readonly logger = inject(TaggedLogger, 'WorkoutRecordImage'),
  ) {}

  /** Never rejects. A ride whose picture is lost or broken gets a new one from the next synchronisation. */
  async read(owner: PictureOwner, ratio = AspectRatio.Normal): Promise<StoredPicture> {
    if (!owner.imagesLastGenerated) return { kind: 'pending' };
    try {
      const map = relativeRideImagePath(owner.id, ratio, 'png');
      if (await this.files.exists(map)) return { kind: 'png', base64: await this.files.read(map, 'base64') };
      const path = relativeRideImagePath(owner.id, ratio, 'svg');
      if (needsImages(owner) && !(await this.files.exists(path))) return { kind: 'pending' };
      const stored = await this.files.read(path);
      const drawing = readDrawing(removeBackground(stored));
      if (drawing) return { kind: 'svg', drawing };
      this.logger.log('Malformed filesystem SVG', owner.id, stored);
    } catch (failure) {
      this.logger.log('Error reading workout image', failure);
    }
    if (!needsImages(owner)) await this.markForDrawing(owner.id);
    return { kind: 'broken' };
  }

  private async markForDrawing(id: string): Promise<void> {
    try {
      const ride = { id, imagesLastGenerated: WorkoutRecordImageNeedsGenerating };
      if (await this.rides.update(ride, undefined, true)) return;
      await this.context.activities.update({ id, imagesLastGenerated: null }, undefined, true);
    } catch (failure) {
      this.logger.log('The picture was not marked for drawing:', failure);
    }
  }
}
