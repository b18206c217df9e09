import { connectErrorReporter, type CustomData, type ErrorReporter } from '@app/core/logging/errorReports';
import { logFailure } from '@app/core/logging/failures';
import { redactData, redactSecrets } from '@app/core/logging/redactSecrets';
import { BusValueConsumer } from '@app/core/messages/BusValueConsumer';
import { KnownBusValues } from '@app/core/messages/KnownBusValues';
import type { MessageBus } from '@app/core/messages/MessageBus';
import type { ICredentialService } from '@app/core/session/ICredentialService';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { browserCrashReports } from '@platform/crash-reports/browserCrashReports';
import type { CrashReport, CrashReports, CrashReportUser } from '@platform/crash-reports/CrashReports';
import { autorun, onReactionError } from 'mobx';

/** For native code that reports crashes of its own. */
export interface CrashReportingCallbacks {
  readonly configure?: () => void;
  /** A report for which it answers false is not sent. */
  readonly onBeforeSend?: (report: CrashReport) => boolean;
  readonly setUser?: (user: CrashReportUser) => void;
  readonly withCustomData?: (customData: CustomData) => void;
}

/** Sends errors to the crash-reporting service from now on, in release builds only. Called once, by the launch. */
export function initCrashReporting(
  credentials: Pick<ICredentialService, 'username'>,
  systemInfo: SystemInfoProvider,
  messageBus: MessageBus,
  callbacks: CrashReportingCallbacks = {},
  crashReports: CrashReports = browserCrashReports,
): void {
  if (!systemInfo.isRelease) return;
  const { raygunApiKey, appVersion } = systemInfo;
  crashReports.configure({ apiKey: raygunApiKey, version: appVersion, tags: crashReportTags(systemInfo) });
  callbacks.configure?.();
  if (callbacks.onBeforeSend) crashReports.setFilter(callbacks.onBeforeSend);

  autorun(() => {
    const user = describeUser(credentials.username, systemInfo.agentString);
    crashReports.setUser(user);
    callbacks.setUser?.(user);
  });

  const reporter: ErrorReporter = {
    send: (error, customData = {}) => guard(() => crashReports.send(describeError(error, customData))),
    withCustomData: (customData) =>
      guard(() => {
        const redacted = redactData(customData);
        crashReports.setCustomData(redacted);
        callbacks.withCustomData?.(redacted);
      }),
  };
  connectErrorReporter(reporter);
  new BusValueConsumer<CustomData>(KnownBusValues.RaygunCustomData, messageBus).whenValue(reporter.withCustomData);
  crashReports.onCrash(reporter.send);
  onReactionError((error, derivation) => reporter.send(error, { derivationName: derivation.name_ ?? null }));
}

function crashReportTags({ appChannel, framework, osName }: SystemInfoProvider): string[] {
  return [`channel-${appChannel}`, `framework-${framework}`, `platform-${framework}-${osName}`];
}

function describeUser(username: string | null, uuid: string): CrashReportUser {
  return { identifier: username || 'anonymous', uuid, isAnonymous: username === null };
}

/**
 * Copies only the fields that describe the error. Its other fields may hold secrets, such as a failed request's body.
 */
function describeError(error: unknown, customData: CustomData): CrashReport {
  const { name, message, stack } = error instanceof Error ? error : new Error(String(error));
  return {
    name,
    message: redactSecrets(message),
    stack: stack ? redactSecrets(stack) : null,
    customData: redactData(customData),
  };
}

/** A report that cannot be made must not add a second failure to the first. */
function guard(report: () => void): void {
  try {
    report();
  } catch (failure) {
    logFailure('An error could not be reported', failure);
  }
}
