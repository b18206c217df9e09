import { isTimeOut } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { LoginService } from '@app/domain/session/LoginService';
import { isAxiosError } from 'axios';
import { makeAutoObservable, runInAction } from 'mobx';

const errorMessages: Readonly<Record<number, string>> = {
  401: 'The username or password you entered is incorrect. Please try again.',
  404: 'Server endpoint not found',
  500: 'Unexpected Error',
};
const genericMessage = 'Something went wrong, please try again.';

/** What the rider types on the login screen, and what comes of it. */
export class LoginViewModel {
  loggingIn: 'loggedOut' | 'loggingIn' = 'loggedOut';
  username = '';
  password = '';

  constructor(
    private readonly loginService: Pick<LoginService, 'login' | 'error'> = inject(LoginService),
    private readonly initialRoute: Pick<InitialRouteService, 'navigateToInitialRoute'> = inject(InitialRouteService),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'LoginViewModel'),
  ) {
    makeAutoObservable<this, 'loginService' | 'initialRoute' | 'logger'>(
      this,
      { loginService: false, initialRoute: false, logger: false },
      { autoBind: true },
    );
  }

  get errorMessage(): string {
    const { error } = this.loginService;
    if (!error) return '';
    if (!isAxiosError(error)) return error.message || tStr(genericMessage);
    const status = error.response?.status ?? 0;
    if (isTimeOut(error) || status > 500) return tStr('Velantor is not answering. Please try again in a moment.');
    return tStr(errorMessages[status] ?? genericMessage);
  }

  get areCredentialsWrong(): boolean {
    const { error } = this.loginService;
    return isAxiosError(error) && error.response?.status === 401;
  }

  get isLoggingIn(): boolean {
    return this.loggingIn === 'loggingIn';
  }

  get canLogIn(): boolean {
    return !this.isLoggingIn && this.username.trim() !== '' && this.password !== '';
  }

  get loginButtonText(): string {
    return tStr(this.isLoggingIn ? 'Logging In' : 'Log In');
  }

  updateUsername(text: string): void {
    this.username = text;
  }

  updatePassword(text: string): void {
    this.password = text;
  }

  async login(): Promise<void> {
    if (!this.canLogIn) return;
    this.loggingIn = 'loggingIn';
    try {
      // Keyboards add a blank after a word that they complete.
      const isLoggedIn = await this.loginService.login(this.username.trim(), this.password);
      if (isLoggedIn) await this.initialRoute.navigateToInitialRoute();
    } catch (failure) {
      this.logger.log('Error logging in', String(failure));
    }
    runInAction(() => (this.loggingIn = 'loggedOut'));
  }
}
