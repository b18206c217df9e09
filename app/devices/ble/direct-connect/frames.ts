// Direct connect carries GATT over TCP. A frame is a header and a body. The header holds the version, the message, a
// sequence number, a response code, and the body's length with its high byte first.

export enum MessageReference {
  DiscoverServices = 1,
  DiscoverCharacteristics = 2,
  ReadCharacteristic = 3,
  WriteCharacteristic = 4,
  EnableCharacteristicNotifications = 5,
  CharacteristicNotification = 6,
}

export enum ResponseCodes {
  Success = 0,
  UnknownMessage = 1,
  Error = 2,
  ServiceNotFound = 3,
  CharacteristicNotFound = 4,
  NotSupported = 5,
  WriteFailed = 6,
  UnknownProtocol = 7,
}

export interface Frame {
  readonly message: MessageReference;
  readonly responseCode: ResponseCodes;
  readonly body: Uint8Array;
}

const VERSION = 1;
const HEADER_LENGTH = 6;
/** A body begins with a characteristic's uuid, in the order of its text. */
export const UUID_LENGTH = 16;
/** No value of a characteristic is longer than 512 bytes. */
const LONGEST_BODY = UUID_LENGTH + 512;

export function makeFrame(message: MessageReference, sequenceNumber: number, body: readonly number[]): Uint8Array {
  return Uint8Array.of(VERSION, message, sequenceNumber, ResponseCodes.Success, body.length >> 8, body.length, ...body);
}

/** TCP splits and joins frames as it likes. Whatever cannot begin a frame is skipped. */
export class FrameReader {
  private pending = new Uint8Array();

  /** The frames that the chunk completes. */
  read(chunk: Uint8Array): Frame[] {
    let bytes = new Uint8Array(this.pending.length + chunk.length);
    bytes.set(this.pending);
    bytes.set(chunk, this.pending.length);
    const frames: Frame[] = [];
    while (bytes.length >= HEADER_LENGTH) {
      const header = new DataView(bytes.buffer, bytes.byteOffset, HEADER_LENGTH);
      const [version, message, responseCode] = [header.getUint8(0), header.getUint8(1), header.getUint8(3)];
      const length = header.getUint16(4);
      if (version !== VERSION || !(message in MessageReference) || length > LONGEST_BODY) {
        bytes = bytes.subarray(1);
      } else if (length > 0 && beginsNotification(bytes.subarray(HEADER_LENGTH))) {
        // No uuid begins like that, so this header has lost its body.
        bytes = bytes.subarray(HEADER_LENGTH);
      } else if (bytes.length >= HEADER_LENGTH + length) {
        frames.push({ message, responseCode, body: bytes.slice(HEADER_LENGTH, HEADER_LENGTH + length) });
        bytes = bytes.subarray(HEADER_LENGTH + length);
      } else {
        break;
      }
    }
    this.pending = bytes;
    return frames;
  }
}

function beginsNotification([version, message]: Uint8Array): boolean {
  return version === VERSION && message === MessageReference.CharacteristicNotification;
}
