import type { AxiosResponse } from 'axios';

/** Fails where there is none. That is no empty list: whoever took it for one would delete what the device has. */
export function listOf<Row>({ data }: AxiosResponse<Row[]>): Row[] {
  if (!Array.isArray(data)) throw new Error('The web service answered without a list');
  return data;
}
