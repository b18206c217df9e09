import { STATIC_MAP_URL } from '@app/api/configuration';
import { inject } from '@app/core/container/inject';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import type { PictureSize } from '@app/formats/pictures/svgText';
import { encodePolyline, type Position } from '@app/formats/pictures/track';
import { pixelRatio } from '@platform/device/dimensions';
import axios, { CanceledError, isAxiosError, isCancel } from 'axios';
import { AspectRatio } from '../rides/rideFilePaths';

export interface ImageSize extends PictureSize {
  readonly ratio: AspectRatio;
}

export interface MapImage {
  readonly image: Uint8Array;
  readonly size: ImageSize;
}

const MAP_SIZES: readonly ImageSize[] = [
  { ratio: AspectRatio.Normal, width: 177, height: 118 },
  { ratio: AspectRatio.WideScreen, width: 448, height: 192 },
];
const PNG_SIGNATURE = [0x89, 0x50, 0x4e, 0x47];
/** In milliseconds. A map service that never answers would otherwise block the synchronisation queue for ever. */
const TIMEOUT = 60_000;

/** Asks a static map service for pictures of a track. It belongs to a third party, so it gets none of our headers. */
export class MapService {
  static readonly singleton = true;

  constructor(
    private readonly address = STATIC_MAP_URL,
    private readonly systemInfo: Pick<SystemInfoProvider, 'googleMapsStaticKey'> = inject(SystemInfoProvider),
  ) {}

  get isConfigured(): boolean {
    return this.address !== '';
  }

  fetchImages(track: readonly Position[], signal?: AbortSignal): Promise<MapImage[]> {
    const polyline = encodeURIComponent(encodePolyline(track));
    return Promise.all(
      MAP_SIZES.map(async (size) => ({ size, image: await download(this.buildImageUri(polyline, size), signal) })),
    );
  }

  private buildImageUri(polyline: string, { width, height }: PictureSize): string {
    const path = `weight:3%7Ccolor:0xe31d1ab3%7Cenc:${polyline}`;
    const scale = pixelRatio() > 1 ? 2 : 1;
    return `${this.address}?maptype=terrain&size=${width}x${height}&path=${path}&scale=${scale}&key=${this.systemInfo.googleMapsStaticKey}`;
  }
}

/** The library's errors carry the address, with the key and the rider's track in it, so they are replaced. */
async function download(address: string, signal?: AbortSignal): Promise<Uint8Array> {
  const { data } = await axios
    .get<ArrayBuffer>(address, { responseType: 'arraybuffer', timeout: TIMEOUT, signal })
    .catch((failure: unknown) => {
      if (isCancel(failure)) throw new CanceledError();
      const status = isAxiosError(failure) && failure.response?.status;
      throw new Error(status ? `The map service answered with status ${status}` : 'The map service did not answer');
    });
  const image = new Uint8Array(data);
  if (PNG_SIGNATURE.some((byte, index) => image[index] !== byte)) throw new Error('The map service sent no picture');
  return image;
}
