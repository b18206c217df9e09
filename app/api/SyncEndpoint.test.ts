/*
 * Runs the endpoints against a client that records requests instead of sending them, so that their
 * order and form can be compared exactly. One group refuses certain lists of ids to drive getBatch
 * through its halves and single rows. The other compares the addresses, format headers and cache
 * flags of getStubs and getBatch, and checks how the batch size header is read.
 */
import { Locale } from '@app/core/enumerations';
import { AxiosHeaders, type AxiosResponse } from 'axios';
import { describe, expect, it } from 'vitest';
import type { HttpClient } from './HttpClient';
import { getBatchSizeHeader } from './jsonFormat';
import { SyncEndpoint, type SyncEndpointOptions } from './SyncEndpoint';
import { TranslationEndpoint } from './TranslationEndpoint';

interface Request {
  readonly url: string;
  readonly format: string;
  readonly useCache: boolean;
}

/** Answers rows by id, and refuses what the test says. */
function fakeClient(refuses: (ids: number[]) => boolean = () => false) {
  const requests: Request[] = [];
  const get = async (url: string, { headers }: { headers: Record<string, string> }, useCache = true) => {
    // Recorded before any refusal, so failed attempts show up in the list too.
    requests.push({ url, format: headers['Velantor-JsonFormat']!, useCache });
    // An address without ids, as getStubs sends, yields [0], because Number('') is 0; those tests
    // look only at the request.
    const ids = (/ids=([^&]*)/.exec(url)?.[1] ?? '').split(',').map(Number);
    if (refuses(ids)) throw new Error(`refused ${ids.join()}`);
    // The header reports the number of ids in this very request, which shows whose value getBatch
    // passes on.
    return { data: ids.map((Id) => ({ Id })), headers: new AxiosHeaders({ 'velantor-batchsize': String(ids.length) }) };
  };
  return { client: { get } as unknown as HttpClient, requests };
}

/**
 * Keeps everything after "ids=", so it suits only addresses in which no other parameter follows.
 */
const idsOf = ({ url }: Request) => url.replace(/.*ids=/, '');
const upTo = (count: number) => Array.from({ length: count }, (_, position) => position + 1);

describe('a batch that fails', () => {
  it('is fetched in halves', async () => {
    const { client, requests } = fakeClient((ids) => ids.length > 3);
    const { models, preferredBatchSize } = await new SyncEndpoint({ path: 'v1/rows' }, client).getBatch(upTo(8));
    expect(models.map(({ Id }) => Id)).toEqual(upTo(8));
    // Each level keeps the size reported by its last piece, here '7,8', hence 2.
    expect(preferredBatchSize).toBe(2);
    expect(requests.map(idsOf)).toEqual(['1,2,3,4,5,6,7,8', '1,2,3,4', '1,2', '3,4', '5,6,7,8', '5,6', '7,8']);
  });

  it('fails with the row that cannot be had', async () => {
    const { client, requests } = fakeClient((ids) => ids.includes(3));
    await expect(new SyncEndpoint({ path: 'v1/rows' }, client).getBatch(upTo(8))).rejects.toThrow('refused 3');
    // The pair 3,4 is below four rows and is split into single ids. The refusal of 3 then ends
    // every loop on the way up, so 4 alone and 5 to 8 are never requested.
    expect(requests.map(idsOf)).toEqual(['1,2,3,4,5,6,7,8', '1,2,3,4', '1,2', '3,4', '3']);
  });

  it('has a larger first half when its length is odd', async () => {
    const { client, requests } = fakeClient((ids) => ids.length > 4);
    await new SyncEndpoint({ path: 'v1/rows' }, client).getBatch(upTo(7));
    // Math.ceil(7 / 2) is 4, which leaves three rows for the second half.
    expect(requests.map(idsOf)).toEqual(['1,2,3,4,5,6,7', '1,2,3,4', '5,6,7']);
  });
});

describe('addresses and forms', () => {
  // TranslationEndpoint overrides this false with true, so its batch is expected in camel case.
  const translations = { path: 'v1/plancategories', batch: { camelCase: false } };
  const additionalParams = 'i2=true';

  // Each row holds a name, a factory, and the requests expected from getStubs and then getBatch.
  // The blank parameters of the first row are trimmed away and must leave no stray '?' or '&'.
  it.each<[string, (client: HttpClient) => SyncEndpoint, Request, Request]>([
    [
      'plain',
      (client) => new SyncEndpoint({ path: 'v1/rows', batch: { additionalParams: '  ' } }, client),
      { url: 'v1/rows', format: 'camel-case', useCache: false },
      { url: 'v1/rows?ids=101,102', format: 'default', useCache: true },
    ],
    [
      'with parameters',
      (client) => {
        const options: SyncEndpointOptions = {
          path: 'v4/workoutrecords',
          batch: { additionalParams },
          stubs: { additionalParams },
        };
        return new SyncEndpoint(options, client);
      },
      { url: 'v4/workoutrecords?i2=true', format: 'camel-case', useCache: false },
      { url: 'v4/workoutrecords?ids=101,102&i2=true', format: 'default', useCache: true },
    ],
    [
      'translated',
      (client) => new TranslationEndpoint(translations, { locale: Locale.PortugueseBr }, client),
      { url: 'v1/plancategories/pt-br', format: 'camel-case', useCache: false },
      { url: 'v1/plancategories/pt-br?ids=101,102', format: 'camel-case', useCache: true },
    ],
  ])('are right for a table that is %s', async (_name, create, stubs, batch) => {
    const { client, requests } = fakeClient();
    const endpoint = create(client);
    await endpoint.getStubs();
    await endpoint.getBatch([101, 102]);
    expect(requests).toEqual([stubs, batch]);
  });

  it.each([
    ['50', 50],
    ['0', undefined],
    ['-3', undefined],
    ['abc', undefined],
    [undefined, undefined],
  ])('reads the batch size %s as %s', (header, size) => {
    // The last row leaves the header out altogether, which must read like an unusable number.
    const headers = new AxiosHeaders(header === undefined ? {} : { 'velantor-batchsize': header });
    expect(getBatchSizeHeader({ headers } as unknown as AxiosResponse)).toBe(size);
  });
});
