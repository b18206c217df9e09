import { connectErrorReporter, type CustomData, type ErrorReporter } from '@app/core/logging/errorReports';
import { redactData, redactSecrets } from '@app/core/logging/redactSecrets';
import type { ICredentialService } from '@app/core/session/ICredentialService';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { browserCrashReports } from '@platform/crash-reports/browserCrashReports';
import type { CrashReport, CrashReports, CrashReportUser } from '@platform/crash-reports/CrashReports';
import { autorun, onReactionError } from 'mobx';

/** Sends errors to the crash-reporting service from now on, in release builds only. Called once, by the launch. */
export function initCrashReporting(
  credentials: Pick<ICredentialService, 'username'>,
  systemInfo: SystemInfoProvider,
  crashReports: CrashReports = browserCrashReports,
): void {
  if (!systemInfo.isRelease) return;
  const { raygunApiKey, appVersion } = systemInfo;
  crashReports.configure({ apiKey: raygunApiKey, version: appVersion, tags: crashReportTags(systemInfo) });

  autorun(() => crashReports.setUser(describeUser(credentials.username, systemInfo.agentString)));

  const reporter: ErrorReporter = {
    send: (error, customData = {}) => guard(() => crashReports.send(describeError(error, customData))),
  };
  connectErrorReporter(reporter);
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
    console.error('an error could not be reported', failure);
  }
}
