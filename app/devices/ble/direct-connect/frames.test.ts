/*
 * Checks the byte layout that makeFrame writes, and that FrameReader recovers the same bodies from
 * a stream however it is cut or damaged. The reading tests go through bodiesOf, which gives one
 * fresh reader all chunks in order and compares only the bodies.
 */
import { noisyFrames } from '@testing/bluetooth/noise';
import { CONTROL_POINT_UUID, MEASUREMENT_UUID } from '@testing/ScriptedNetworkTrainer';
import { expect, test } from 'vitest';
import { fromHexString, toHexString } from '../gatt/bytes';
import { FrameReader, makeFrame, MessageReference } from './frames';

/**
 * The length 0x14 is 20, for 16 bytes of uuid and 4 of value.
 */
const HEADER = '01 06 00 00 00 14';
const BODY = `${MEASUREMENT_UUID} 00 00 FA 00`;
const FRAME = `${HEADER} ${BODY}`;
const ANSWER = `01 04 07 00 00 10 ${CONTROL_POINT_UUID}`;

function bodiesOf(...chunks: (string | Uint8Array)[]): string[] {
  const reader = new FrameReader();
  const frames = chunks.flatMap((chunk) => reader.read(typeof chunk === 'string' ? fromHexString(chunk) : chunk));
  return frames.map(({ body }) => toHexString(body));
}

test('a write carries its sequence number, the uuid in the order of its text, and the value', () => {
  const frame = makeFrame(MessageReference.WriteCharacteristic, 1, [
    ...fromHexString(`${CONTROL_POINT_UUID} 42 FA 00`),
  ]);
  expect(toHexString(frame)).toBe(`01 04 01 00 00 13 ${CONTROL_POINT_UUID} 42 FA 00`);
});

test('frames are the same wherever the stream is cut', () => {
  const stream = fromHexString(`${FRAME} ${ANSWER} 01 04 08 06 00 00 ${FRAME}`);
  // Both cuts may fall at either end or together, so empty chunks are covered too.
  for (let first = 0; first <= stream.length; first++) {
    for (let second = first; second <= stream.length; second++) {
      const chunks = [stream.slice(0, first), stream.slice(first, second), stream.slice(second)];
      expect(bodiesOf(...chunks)).toEqual([BODY, CONTROL_POINT_UUID, '', BODY]);
    }
  }
});

test.each([
  ['a header without its body', HEADER],
  ['a length that no frame has', '01 06 00 00 FF FF'],
  ['stray bytes', '00 FF 01 00'],
])('%s does not cost the next frame', (_what, damage) => {
  expect(bodiesOf(damage, FRAME)).toEqual([BODY]);
});

test('after any noise the reader finds the frames again', () => {
  for (const noise of noisyFrames([FRAME, ANSWER])) {
    // Noise may end in a header that claims up to 528 bytes and swallows the next frames. 25
    // frames of 26 bytes make 650, so the last still comes through.
    expect(bodiesOf(noise, FRAME.repeat(25)).at(-1)).toBe(BODY);
  }
});
