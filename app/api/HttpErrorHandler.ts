/*
 * Publishes a failed response as a `BadHttpResponse` action. `HttpClient` calls it after the
 * sniffers, and not for answers to an ended session.
 */
import { inject } from '@app/core/container/inject';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { type AxiosError, AxiosHeaders } from 'axios';
import { forgetSecrets } from './transport/forgetSecrets';

/** Receives every failed request for which the web service sent a response. */
export abstract class HttpErrorHandler {
  abstract handle(error: AxiosError): void;
}

export class DefaultHttpErrorHandler extends HttpErrorHandler {
  constructor(private readonly messageBus = inject(MessageBus)) {
    super();
  }

  override handle(error: AxiosError): void {
    if (!error.response) return;
    // Must come before the headers are read below, because they are published.
    forgetSecrets(error);
    const { status, data, headers, config } = error.response;
    console.debug(`${config.method?.toUpperCase()} ${config.url} failed: ${error.message}`);
    // Plain copies of chosen fields, so the request's body and the live axios objects stay out of
    // the message.
    const value = {
      status,
      data,
      headers: AxiosHeaders.from(headers as AxiosHeaders).toJSON(),
      config: { method: config.method, url: config.url, timeout: config.timeout, headers: config.headers.toJSON() },
    };
    void this.messageBus.publish(trackedAction('BadHttpResponse', value));
  }
}
