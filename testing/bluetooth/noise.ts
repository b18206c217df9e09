import type { Device } from '@app/devices/model/Device';
import { expect } from 'vitest';
import { type Bytes, type ScriptedPeripheral, toByteArray } from './ScriptedPeripheral';

/** The same frames at every run: each sample cut at every length, oversized and damaged, then wholly random ones. */
export function* noisyFrames(samples: readonly Bytes[] = [], count = 300): Generator<Uint8Array> {
  let state = 0x2545f491;
  const randomByte = () => (state = (Math.imul(state, 1664525) + 1013904223) >>> 0) >>> 24;
  const randomBytes = (length: number) => Uint8Array.from({ length }, randomByte);
  for (const sample of samples.map(toByteArray)) {
    for (let length = 0; length <= sample.length; length++) yield sample.slice(0, length);
    yield Uint8Array.of(...sample, ...randomBytes(500));
    for (let index = 0; index < sample.length; index++) yield sample.with(index, randomByte());
  }
  for (let frame = 0; frame < count; frame++) yield randomBytes(frame % 50 === 0 ? 512 : randomByte() % 24);
}

/** Sends noise on every characteristic that notifies, and checks the device's readings after each frame. */
export function expectSoundReadingsUnderNoise(
  peripheral: ScriptedPeripheral,
  device: Device,
  samples?: readonly Bytes[],
): void {
  const limits = [
    ['power', 2500],
    ['cadence', 255],
    ['speed', 255],
    ['heartRate', 254],
    ['batteryLevel', 1],
  ] as const;
  const unsound: string[] = [];
  for (const frame of noisyFrames(samples)) {
    for (const characteristic of peripheral.senders) {
      peripheral.notify(characteristic, frame);
      for (const [kind, limit] of limits) {
        const value = device[kind];
        if (value !== null && !(value >= 0 && value <= limit)) unsound.push(`${kind} ${value} after ${frame.join()}`);
      }
    }
  }
  expect(unsound).toEqual([]);
}
