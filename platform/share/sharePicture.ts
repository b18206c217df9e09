import { downloadFile } from '../files/downloadFile';

const PNG = 'image/png';
const SAVED_INSTEAD = [
  // The sheet opens only shortly after a press, and a slow phone may have taken too long over the picture.
  'NotAllowedError',
  // Some phones never tell that an earlier sheet was closed, and the browser then opens no other until it restarts.
  'InvalidStateError',
];

/** Browsers on a desk often have no share sheet, or one that takes no files. */
export function hasShareSheet(): boolean {
  return navigator.canShare?.({ files: [new File([], 'picture.png', { type: PNG })] }) ?? false;
}

/** Hands a PNG to the share sheet where there is one, and otherwise saves it. Cancelling the sheet is no failure. */
export async function sharePicture(name: string, picture: Blob): Promise<void> {
  try {
    if (hasShareSheet()) return await navigator.share({ files: [new File([picture], name, { type: PNG })] });
  } catch (failure) {
    const reason = failure instanceof DOMException ? failure.name : '';
    if (reason === 'AbortError') return;
    if (!SAVED_INSTEAD.includes(reason)) throw failure;
  }
  downloadFile(name, PNG, new Uint8Array(await picture.arrayBuffer()));
}
