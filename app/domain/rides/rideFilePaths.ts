/**
 * Builds the relative paths of a ride's text file, its images and media videos, passing each id or
 * name through one check before it becomes part of a path.
 */
export const WorkoutRecordsDir = 'WorkoutRecords';

export enum AspectRatio {
  Normal = '3:2',
  WideScreen = '21:9',
}

/**
 * The enum values contain a colon, which some file systems refuse in a name.
 */
const RATIO_NAMES: Record<AspectRatio, string> = {
  [AspectRatio.Normal]: 'Normal',
  [AspectRatio.WideScreen]: 'WideScreen',
};

export function relativeRideFilePath(id: string): string {
  return `${pathOf(id)}.txt`;
}

export function relativeRideImagePath(id: string, ratio: AspectRatio, format: 'svg' | 'png'): string {
  return `${pathOf(id)}-${RATIO_NAMES[ratio]}.${format}`;
}

export function relativeMediaPath(name: string): string {
  return `${pathOf(name, 'Media')}.mp4`;
}

/** Ids come from the web service too, and must not lead out of the folder. */
function pathOf(id: string, folder = WorkoutRecordsDir): string {
  // An empty id, a dot or a slash fails, so "../x" throws.
  if (!/^[\w-]+$/.test(id)) throw new Error(`The id ${JSON.stringify(id)} cannot name a file.`);
  return `${folder}/${id}`;
}
