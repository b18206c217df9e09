import { PROD_ENDPOINT } from '../configuration';

/** The address to which every path of the web service is relative. */
export class BaseUrlProvider {
  get(): string {
    return PROD_ENDPOINT;
  }
}
