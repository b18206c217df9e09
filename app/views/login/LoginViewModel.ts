/*
 * Keeps the state of the login screen and runs its two actions, signing in and packaging the logs.
 * Both use `loggingIn` as a lock: they start only from `loggedOut` and return to it at the end, so
 * they never overlap. The texts are derived from that state and from the error that `LoginService`
 * holds, so a failure caught in `login` is logged here but not stored.
 */
import { isTimeOut } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { type MessageId, messageId, textOf, tStr } from '@app/core/translation/tStr';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { LoginService } from '@app/domain/session/LoginService';
import { SUPPORT_FILE_NAME, SupportFileLoader } from '@app/domain/support/SupportFileLoader';
import { isAxiosError } from 'axios';
import { makeAutoObservable, runInAction } from 'mobx';

/**
 * Keyed by HTTP status. The entries are ids and not finished texts, so `textOf` translates them
 * when the message is read.
 */
const errorMessages: Readonly<Record<number, MessageId>> = {
  401: messageId('The username or password you entered is incorrect. Please try again.'),
  404: messageId('Server endpoint not found'),
  500: messageId('Unexpected Error'),
};
const genericMessage = messageId('Something went wrong, please try again.');

/** What the rider types on the login screen, and the outcome. */
export class LoginViewModel {
  loggingIn: 'loggedOut' | 'loggingIn' | 'packagingForSupport' = 'loggedOut';
  username = '';
  password = '';
  /** The outcome of the last attempt to share the logs. */
  sharing: 'none' | 'saved' | 'failed' = 'none';

  constructor(
    private readonly loginService: Pick<LoginService, 'login' | 'error' | 'shareWithSupport'> = inject(LoginService),
    private readonly initialRoute: Pick<InitialRouteService, 'navigateToInitialRoute'> = inject(InitialRouteService),
    private readonly supportFiles = inject(SupportFileLoader),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'LoginViewModel'),
  ) {
    // `autoBind` allows methods to be passed as bare handlers. Without `deep`, assigned values are
    // stored as they are and not made observable.
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  get errorMessage(): string {
    const { error } = this.loginService;
    if (!error) return '';
    if (!isAxiosError(error)) return error.message || textOf(genericMessage);
    // A missing response counts as status 0, which has no entry and gets the generic text unless
    // it was a time-out. A 503 is above 500 and reads as not answering; exactly 500 is not above
    // it and finds its own entry; 403 falls back to the generic text.
    const status = error.response?.status ?? 0;
    if (isTimeOut(error) || status > 500) return tStr('Velantor is not answering. Please try again in a moment.');
    return textOf(errorMessages[status] ?? genericMessage);
  }

  get areCredentialsWrong(): boolean {
    const { error } = this.loginService;
    return isAxiosError(error) && error.response?.status === 401;
  }

  get isLoggingIn(): boolean {
    return this.loggingIn === 'loggingIn';
  }

  get canLogIn(): boolean {
    // A username of blanks counts as empty, but blanks in a password are significant and are never
    // trimmed.
    return this.loggingIn === 'loggedOut' && this.username.trim() !== '' && this.password !== '';
  }

  get loginButtonText(): string {
    if (this.loggingIn === 'packagingForSupport') return tStr('Preparing Log Files');
    return tStr(this.isLoggingIn ? 'Logging In' : 'Log In');
  }

  get shareWithSupport(): boolean {
    return this.loginService.shareWithSupport;
  }

  get sharingMessage(): string {
    if (this.sharing === 'none') return '';
    if (this.sharing === 'failed') return tStr('The log files could not be prepared. Please try again.');
    return tStr({
      id: 'Your logs were downloaded as {name}. Please attach that file to your email.',
      values: { name: SUPPORT_FILE_NAME },
    });
  }

  async shareLogsWithSupport(isOffline = true): Promise<void> {
    if (this.loggingIn !== 'loggedOut') return;
    this.loggingIn = 'packagingForSupport';
    // Removes the message of the previous attempt while the new one runs.
    this.sharing = 'none';
    try {
      await this.supportFiles.sharePackage(isOffline);
      runInAction(() => (this.sharing = 'saved'));
    } catch (failure) {
      this.logger.log('Error sharing logs', failure);
      runInAction(() => (this.sharing = 'failed'));
    }
    runInAction(() => (this.loggingIn = 'loggedOut'));
  }

  updateUsername(text: string): void {
    this.username = text;
  }

  updatePassword(text: string): void {
    this.password = text;
  }

  async login(): Promise<void> {
    // Needed besides the disabled button, because the submit key of the password field calls this
    // directly.
    if (!this.canLogIn) return;
    this.loggingIn = 'loggingIn';
    try {
      // Keyboards add a blank after a word that they complete.
      const isLoggedIn = await this.loginService.login(this.username.trim(), this.password);
      if (isLoggedIn) await this.initialRoute.navigateToInitialRoute();
    } catch (failure) {
      this.logger.log('Error logging in', String(failure));
    }
    // Runs after the navigation has finished or failed, so the button stays busy until then.
    runInAction(() => (this.loggingIn = 'loggedOut'));
  }
}
