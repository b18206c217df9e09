import { sampleRiders } from '@service/sample/sampleRiders';
import { type RunningService, type ServiceOptions, startService } from '@service/startService';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach } from 'vitest';

export const robin = sampleRiders[0]!;
export const noor = sampleRiders[1]!;
export const sam = sampleRiders[2]!;

export const tokenOf = (name: string, password: string) =>
  Buffer.from(`${name}:${password}`, 'latin1').toString('base64');
export const noorsToken = tokenOf('noor', noor.password);

/** A ride as a device sends it: a steady `watts` against a steady target of 200 W, recorded for `seconds` of 600. */
export function sentRide(fields: object = {}, { watts = 200, seconds = 600 } = {}) {
  const DataList = Array.from({ length: seconds + 1 }, (_, _ticks) => ({
    _ticks,
    Watts: watts,
    TargetData: 200,
    Cadence: 90,
    HRate: _ticks % 2 ? null : 150,
    Kmh: 30.5,
    Distance: 0,
    Time: null,
  }));
  return {
    Id: 'ride-1',
    MemberId: robin.member.Id,
    DateTime: '2025-06-01T17:00:00.000Z',
    Duration: '00:00:10:00.000',
    ActiveDuration: '00:00:09:58.000',
    Ftp: 250,
    OriginalFtp: 250,
    AveragePower: watts,
    NormalizedPower: watts,
    Tss: 11,
    WorkoutId: null,
    Data: null,
    OutsideInfo: null,
    Intervals: [
      {
        StartTick: 0,
        EndTick: 600,
        Description: 'Workout',
        AveragePower: watts,
        Duration: '00:00:10:00.000',
        TypeId: 0,
      },
    ],
    Package: {
      WorkoutFilePoints: [
        { T: 0, V: 200 },
        { T: 600, V: 200 },
      ],
      ExtendIntervals: [{ Start: 60, Duration: 30 }],
      DataList,
      WeightedDataList: DataList,
    },
    ...fields,
  };
}

/** Gives every test of a file a web service with a fresh data file, and calls it over HTTP. */
export function serviceForEachTest(options: ServiceOptions = {}) {
  let folder: string;
  let service: RunningService;
  const current = {
    get service() {
      return service;
    },
    get folder() {
      return folder;
    },
    get dataFile() {
      return join(folder, 'data.sqlite');
    },
  };

  beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), 'velantor-service-'));
    service = await startService({ dataFile: current.dataFile, ...options });
  }, 60_000);
  afterEach(async () => {
    await service.stop();
    await rm(folder, { recursive: true });
  });

  async function restart(changes: ServiceOptions = {}): Promise<void> {
    await service.stop();
    service = await startService({ dataFile: current.dataFile, ...options, ...changes });
  }

  /** Asks as the first sample rider by default. Bytes are sent as they are, any other body as JSON. */
  async function call(
    method: string,
    path: string,
    body?: unknown,
    token = tokenOf('robin', robin.password),
    headers = {},
  ) {
    const response = await fetch(service.apiAddress + path, {
      method,
      headers: { Authorization: `Basic ${token}`, ...headers },
      body: body instanceof Uint8Array ? new Uint8Array(body) : JSON.stringify(body),
    });
    const text = await response.text();
    return { status: response.status, headers: response.headers, body: text ? JSON.parse(text) : undefined };
  }

  /** The body of a GET that asks for camel-case keys. */
  async function read(path: string, token?: string) {
    return (await call('GET', path, undefined, token, { 'Velantor-JsonFormat': 'camel-case' })).body;
  }

  return { current, restart, call, read };
}
