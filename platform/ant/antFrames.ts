// The serial format of an ANT stick: sync byte, content length, message id, content, and the XOR of all of these.

export interface AntFrame {
  readonly id: number;
  readonly data: readonly number[];
}

const SYNC = 0xa4;
/** No message has a longer content. A greater length byte is noise, and waiting for that many bytes would stall. */
export const MAX_MESG_SIZE = 41;
/** Sync, length, id and checksum. */
const OVERHEAD = 4;

const xor = (bytes: readonly number[]) => bytes.reduce((sum, byte) => sum ^ byte, 0);

export function encodeFrame({ id, data }: AntFrame): Uint8Array<ArrayBuffer> {
  const bytes = [SYNC, data.length, id, ...data];
  return Uint8Array.from([...bytes, xor(bytes)]);
}

/** Finds the frames in a stream whose reads may hold several frames, part of one, or noise. */
export class FrameReader {
  private pending: number[] = [];

  read(chunk: Uint8Array): AntFrame[] {
    const bytes = [...this.pending, ...chunk];
    const frames: AntFrame[] = [];
    let start = 0;
    while (start < bytes.length) {
      const length = bytes[start + 1] ?? 0;
      if (bytes[start] !== SYNC || length > MAX_MESG_SIZE) {
        start++;
        continue;
      }
      const frame = bytes.slice(start, start + length + OVERHEAD);
      if (frame.length < length + OVERHEAD) break;
      const isIntact = xor(frame) === 0;
      if (isIntact) frames.push({ id: frame[2]!, data: frame.slice(3, -1) });
      start += isIntact ? frame.length : 1;
    }
    this.pending = bytes.slice(start);
    return frames;
  }
}
