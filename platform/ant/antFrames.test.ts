/*
 * Checks the encoder against known bytes, and the reader on streams with noise ahead of two good
 * frames.
 */
import { expect, test } from 'vitest';
import { encodeFrame, FrameReader } from './antFrames';

const START_UP = [0xa4, 0x01, 0x6f, 0x20, 0xea];
const CAPABILITIES = [0xa4, 0x06, 0x54, 0x08, 0x03, 0x00, 0xba, 0x36, 0x00, 0x71];
const BOTH = [
  { id: 0x6f, data: [0x20] },
  { id: 0x54, data: [8, 3, 0, 0xba, 0x36, 0] },
];

test('the checksum includes the sync byte', () => {
  expect([...encodeFrame({ id: 0x4a, data: [0] })]).toEqual([0xa4, 0x01, 0x4a, 0x00, 0xef]);
});

test.each([
  ['nothing', []],
  ['padding', [0, 0, 0]],
  ['a stray sync byte', [0xa4]],
  ['an impossible length', [0xa4, 0xf0, 0x4e]],
  ['a cut frame', [0xa4, 0x09, 0x4e, 0x01]],
  ['a wrong checksum', [0xa4, 0x01, 0x6f, 0x20, 0xeb]],
])('frames that follow %s are found wherever the stream is cut', (_, noise) => {
  // The cut frame claims nine content bytes, so the reader takes 13 bytes, four of them from
  // CAPABILITIES. Their XOR is not 0, and it moves on by one byte only, which keeps both real
  // frames.
  const stream = Uint8Array.from([...noise, ...START_UP, ...CAPABILITIES]);
  // The first and the last cut leave one of the two reads empty.
  for (let cut = 0; cut <= stream.length; cut++) {
    const reader = new FrameReader();
    expect([...reader.read(stream.subarray(0, cut)), ...reader.read(stream.subarray(cut))]).toEqual(BOTH);
  }
});
