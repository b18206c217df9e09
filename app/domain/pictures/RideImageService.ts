/*
 * Chooses between a map and a chart for a ride or activity, produces the picture in two sizes and
 * hands each to the activity data service for storage. Rides and activities enter through separate
 * methods but share the map path and the drawing loop. Charts and bare tracks are drawn locally as
 * SVG, while maps are fetched as PNG.
 */
import { inject } from '@app/core/container/inject';
import { ActivityType } from '@app/core/enumerations';
import { toText } from '@app/data/files/textEncoding';
import { type ChartData, generateActivitySvg, generateSvg } from '@app/formats/pictures/chartSvg';
import type { PictureSize } from '@app/formats/pictures/svgText';
import { generateTrackSvg, trackOf } from '@app/formats/pictures/track';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import { ActivityDataService } from '../rides/ActivityDataService';
import { AspectRatio } from '../rides/rideFilePaths';
import { type ImageSize, MapService } from './MapService';

type PictureData = Pick<CyclingData, 'sparseCourseData' | 'workoutData'>;

/**
 * The signal is passed to the map requests, and the scheduler paces the pictures drawn here.
 */
export interface ImageOptions {
  readonly signal?: AbortSignal;
  /** It is awaited before each drawing, so that the screen goes first. */
  readonly scheduler?: { wait(): Promise<unknown> };
}

export interface PicturedRide {
  readonly id: string;
  readonly isOutside: boolean;
  readonly ftp: number;
}

export interface PicturedActivity {
  readonly id: string;
  readonly type: ActivityType;
  readonly isExternal: boolean | null;
  readonly runningActivity?: { readonly startLocation: string | null } | null;
}

const CHART_SIZES: readonly ImageSize[] = [
  { ratio: AspectRatio.WideScreen, width: 448, height: 192 },
  { ratio: AspectRatio.Normal, width: 381, height: 254 },
];

export function getImageKind({ type, isExternal, runningActivity }: PicturedActivity): 'map' | 'chart' {
  // For a run only the start location counts, whatever isExternal says; for other types only
  // isExternal does. A run with startLocation null gets a chart even if isExternal is true, and a
  // null isExternal also means a chart.
  const isOutdoors = type === ActivityType.Running ? runningActivity?.startLocation : isExternal;
  return isOutdoors ? 'map' : 'chart';
}

/** Draws the small pictures of rides and activities and stores them beside the ride file. The caller stamps the row. */
export class RideImageService {
  static readonly singleton = true;

  constructor(
    private readonly writer = inject(ActivityDataService),
    private readonly maps = inject(MapService),
  ) {}

  /** Draws from the ride's file. */
  async redraw(ride: PicturedRide, options: ImageOptions = {}): Promise<void> {
    // The file is read before anything is drawn, so a failed read rejects and leaves the stored
    // pictures alone.
    await this.generateImages(ride, await this.writer.readData(ride.id), options);
  }

  generateImages({ id, isOutside, ftp }: PicturedRide, data: PictureData, options: ImageOptions = {}): Promise<void> {
    return isOutside ? this.generateMapImages(id, data, options) : this.generateChartImages(id, ftp, data, options);
  }

  generateActivityImages(activity: PicturedActivity, data: PictureData, options: ImageOptions = {}): Promise<void> {
    return getImageKind(activity) === 'map'
      ? this.generateMapImages(activity.id, data, options)
      : this.generateActivityChartImages(activity.id, data, options);
  }

  /**
   * Takes the FTP because the chart of a ride is drawn with it; the chart of an activity is drawn
   * without.
   */
  generateChartImages(id: string, ftp: number, data: ChartData, options: ImageOptions = {}): Promise<void> {
    return this.draw(id, (size) => generateSvg(data, ftp, size), options);
  }

  private generateActivityChartImages(id: string, data: ChartData, options: ImageOptions): Promise<void> {
    return this.draw(id, (size) => generateActivitySvg(data, size), options);
  }

  /** Without a map service the bare track is drawn, and without a track the chart. */
  private async generateMapImages(id: string, data: PictureData, options: ImageOptions): Promise<void> {
    const track = trackOf(data.workoutData);
    // A line needs two points, so a track of none or one falls back. The fallback is the activity
    // chart even for an outside ride, since the FTP is not passed this far.
    if (track.length < 2) return this.generateActivityChartImages(id, data, options);
    if (!this.maps.isConfigured) return this.draw(id, (size) => generateTrackSvg(track, size), options);
    // All maps are fetched before the first is written. If one request fails, the whole call
    // rejects and neither size is stored.
    for (const { image, size } of await this.maps.fetchImages(track, options.signal)) {
      // The writer takes the PNG as base64 text, not as bytes.
      await this.writer.writePngImage(id, toText(image, 'base64'), size.ratio);
    }
  }

  private async draw(id: string, svgOf: (size: PictureSize) => string, { scheduler }: ImageOptions): Promise<void> {
    // The sizes are drawn one after the other, with a wait before each. If the second fails, the
    // first is already stored.
    for (const size of CHART_SIZES) {
      await scheduler?.wait();
      await this.writer.writeImage(id, svgOf(size), size.ratio);
    }
  }
}
