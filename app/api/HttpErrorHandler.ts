import type { AxiosError } from 'axios';

/** Told of every failure that carries an answer of the web service. */
export abstract class HttpErrorHandler {
  abstract handle(error: AxiosError): void;
}
