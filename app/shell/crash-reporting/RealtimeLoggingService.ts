/*
 * Offers one method for each level, and all of them end in the same private send. That removes
 * secrets from the message and the data, adds a description of the running build and hands the
 * event to the endpoint.
 */
import { inject } from '@app/core/container/inject';
import { logFailure } from '@app/core/logging/failures';
import { redactData, redactSecrets } from '@app/core/logging/redactSecrets';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { RealtimeLoggingEndpoint, type RealtimeLogLevel } from './RealtimeLoggingEndpoint';

/** Tells the web service of one event at once, beside the log files. An event that cannot be sent is lost. */
export class RealtimeLoggingService {
  static readonly singleton = true;

  constructor(
    private readonly endpoint = inject(RealtimeLoggingEndpoint),
    private readonly systemInfo = inject(SystemInfoProvider),
  ) {}

  debug(message: string, data: object = {}): Promise<void> {
    return this.send('debug', message, data);
  }

  info(message: string, data: object = {}): Promise<void> {
    return this.send('info', message, data);
  }

  warn(message: string, data: object = {}): Promise<void> {
    return this.send('warn', message, data);
  }

  error(message: string, data: object = {}): Promise<void> {
    return this.send('error', message, data);
  }

  private async send(level: RealtimeLogLevel, message: string, data: object): Promise<void> {
    const { appChannel, gitCommitHash, framework, osName, appVersion } = this.systemInfo;
    const build = { channel: appChannel, commit: gitCommitHash, framework, os: osName, version: appVersion };
    try {
      // The build is spread last, so its fields win over the caller's: data with a version "mine"
      // is sent with the version of the application.
      await this.endpoint.send(level, redactSecrets(message), { ...redactData(data), ...build });
    } catch (failure) {
      // The failure ends here, so the promise still resolves and a caller need not catch anything.
      logFailure('A realtime log event was lost', failure);
    }
  }
}
