import { AxiosHeaders, type AxiosResponse } from 'axios';

/** The web service writes its keys in Pascal case unless it is asked for camel case. */
export function JsonFormatHeader(camelCase = false): { 'Velantor-JsonFormat': string } {
  return { 'Velantor-JsonFormat': camelCase ? 'camel-case' : 'default' };
}

/** How many rows the web service would like to be asked for at once; undefined when it doesn't say. */
export function getBatchSizeHeader(response: AxiosResponse): number | undefined {
  const size = Number(AxiosHeaders.from(response.headers as AxiosHeaders).get('Velantor-BatchSize'));
  return size > 0 ? size : undefined;
}

/** For resources that may answer in either case, whatever was asked for. Nested keys stay as they are. */
export function withCamelCaseKeys<Model>(model: Model): Model {
  if (typeof model !== 'object' || model === null) return model;
  const entries = Object.entries(model).map(([key, value]) => [key.charAt(0).toLowerCase() + key.slice(1), value]);
  return Object.fromEntries(entries);
}
