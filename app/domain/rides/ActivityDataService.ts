import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { XmlValidtorType } from '@app/core/tools/xmlValidator';
import { FileSystem } from '@app/data/files/FileSystem';
import { IImageWriterType } from '@app/data/files/ImageWriter';
import type { CyclingData, RideFileContent } from '@app/formats/ride-file/CyclingData';
import { parseRideFile } from '@app/formats/ride-file/parseRideFile';
import { asLines } from '@app/formats/ride-file/serializeRideFile';
import { splitLines } from '@app/formats/textFields';
import moment from 'moment';
import { AspectRatio, relativeRideFilePath, relativeRideImagePath, WorkoutRecordsDir } from './rideFilePaths';

/** As `imagesLastGenerated`, this says that the ride file is newer than the pictures. */
export const WorkoutRecordImageNeedsGenerating: DateTime = moment([1900, 0, 1]);

type Reader = Pick<FileSystem, 'exists' | 'read'>;
type Writer = Pick<FileSystem, 'read' | 'write'>;

/** Reads and writes the files of rides and activities. A synchronisation passes the file system of its own action. */
export class ActivityDataService {
  static readonly singleton = true;
  private folder: Promise<void> | null = null;

  constructor(
    private readonly fileSystem = inject(FileSystem),
    private readonly imageWriter = inject(IImageWriterType),
    private readonly logger = inject(ITaggedLoggerType, 'ActivityDataService'),
    private readonly isWellFormed = inject.optional(XmlValidtorType),
  ) {}

  toDataFilePath(id: string): string {
    return relativeRideFilePath(id);
  }

  toImageFilePath(id: string, ratio: AspectRatio): string {
    return relativeRideImagePath(id, ratio, 'svg');
  }

  toPngFilePath(id: string, ratio: AspectRatio): string {
    return relativeRideImagePath(id, ratio, 'png');
  }

  /** A ride without a file reads as an empty ride. An upload must ask here first, or it would erase the server's copy. */
  async hasData(id: string, files: Reader = this.fileSystem): Promise<boolean> {
    return files.exists(this.toDataFilePath(id));
  }

  async readRawData(id: string, files: Reader = this.fileSystem): Promise<string> {
    return (await this.hasData(id, files)) ? files.read(this.toDataFilePath(id)) : '';
  }

  async readData(id: string, files: Reader = this.fileSystem): Promise<CyclingData> {
    return parseRideFile(splitLines(await this.readRawData(id, files)));
  }

  async writeData(
    { id }: { readonly id: string },
    data: RideFileContent,
    files: Pick<FileSystem, 'write'> = this.fileSystem,
  ): Promise<void> {
    await this.makeFolder();
    // One text is encoded much faster than thousands of lines.
    await files.write(this.toDataFilePath(id), [...asLines(data)].join(''));
  }

  async writeImage(id: string, svg: string, ratio: AspectRatio, files: Writer = this.fileSystem): Promise<void> {
    await this.makeFolder();
    const path = this.toImageFilePath(id, ratio);
    this.check(svg, 'Malformed filesystem SVG before filesystem write');
    await files.write(path, svg);
    if (this.isWellFormed) this.check(await files.read(path), 'Malformed filesystem SVG from filesystem');
  }

  async writePngImage(
    id: string,
    base64: string,
    ratio: AspectRatio,
    files: Pick<FileSystem, 'write'> = this.fileSystem,
  ): Promise<void> {
    await this.makeFolder();
    await this.imageWriter.writePng(this.toPngFilePath(id, ratio), base64, files);
  }

  async deleteFiles(id: string, files: Pick<FileSystem, 'exists' | 'delete'> = this.fileSystem): Promise<void> {
    const pictures = Object.values(AspectRatio).flatMap((ratio) => [
      this.toImageFilePath(id, ratio),
      this.toPngFilePath(id, ratio),
    ]);
    for (const path of [this.toDataFilePath(id), ...pictures]) {
      if (await files.exists(path)) await files.delete(path);
    }
  }

  /** A failure is not remembered: the disk may have room again for the next write. */
  private makeFolder(): Promise<void> {
    return (this.folder ??= this.fileSystem.mkdir(WorkoutRecordsDir).catch((error: unknown) => {
      this.folder = null;
      throw error;
    }));
  }

  private check(svg: string, complaint: string): void {
    if (this.isWellFormed?.(svg) === false) this.logger.logWithIndexing(complaint, svg);
  }
}
