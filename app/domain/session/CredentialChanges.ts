import { OnlineService } from '@app/api/OnlineService';
import { isHttpClientError, isUnanswered } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import type { DbMember } from '@app/data/tables/memberTables';
import { when } from 'mobx';
import { ChangeEmailCode, ChangeUsernameCode, MemberApi } from '../member/MemberApi';
import { MemberService } from '../member/MemberService';
import { MemberSyncService } from '../member/MemberSyncService';
import { MobileCredentialService } from './MobileCredentialService';

/** For how many milliseconds the rider waits for the connection after an answer was lost. */
const PATIENCE = 15_000;

/**
 * Changes what the member signs in with. The web service refuses the old credentials from the moment it accepts a
 * change, so the new ones are stored before anything else is sent. Every failure carries a message for the rider.
 */
export class CredentialChanges {
  static readonly singleton = true;

  constructor(
    private readonly api = inject(MemberApi),
    private readonly members = inject(MemberService),
    private readonly memberSync = inject(MemberSyncService),
    private readonly credentials = inject(MobileCredentialService),
    private readonly online = inject(OnlineService),
    private readonly logger = inject(TaggedLogger, 'CredentialChanges'),
  ) {}

  async saveNewEmail(newEmail: string): Promise<void> {
    const { username } = this.members.loggedInMember;
    const signsInByEmail = this.credentials.username?.toLowerCase() !== username.toLowerCase();
    const { Result, ResultEmail } = await this.change(
      () => this.api.changeEmail(newEmail),
      { Result: ChangeEmailCode.Changed, ResultEmail: newEmail },
      ({ email }) => email === newEmail,
      (answer) => answer.Result === ChangeEmailCode.Changed && signsInByEmail && { username: answer.ResultEmail },
    );
    if (Result !== ChangeEmailCode.Changed) throw new Error(explainEmailRefusal(Result));
    await this.note({ email: ResultEmail });
  }

  async saveNewUsername(newUsername: string): Promise<void> {
    const { Result, ResultUsername } = await this.change(
      () => this.api.changeUsername(newUsername),
      { Result: ChangeUsernameCode.Changed, ResultUsername: newUsername },
      (member) => member.username === newUsername,
      (answer) => answer.Result === ChangeUsernameCode.Changed && { username: answer.ResultUsername },
    );
    if (Result !== ChangeUsernameCode.Changed) throw new Error(explainUsernameRefusal(Result));
    await this.note({ username: ResultUsername });
  }

  async saveNewPassword(currentPassword: string, newPassword: string): Promise<void> {
    const { username } = this.members.loggedInMember;
    const isChanged = await this.change(
      async () => {
        const { status, data } = await this.api.changePassword(currentPassword, newPassword);
        return status === 200 && !!data;
      },
      true,
      () => false,
      (isAccepted) => isAccepted && { username, password: newPassword },
    );
    if (!isChanged) throw new Error(tStr('Password could not be changed'));
  }

  /**
   * `success` is what the web service answers to a change that it accepts, and `isShown` tells whether the account shows
   * the change. `toStore` gives the credentials that hold after an answer, or false when the old ones still do.
   */
  private async change<Answer>(
    send: () => Promise<Answer>,
    success: Answer,
    isShown: (member: DbMember) => boolean,
    toStore: (answer: Answer) => false | { readonly username: string; readonly password?: string },
  ): Promise<Answer> {
    const { credentials } = this;
    const { memberId } = credentials;
    try {
      return await credentials.whileChanging(async () => {
        const answer = await this.answerOf(send, success, isShown);
        const next = toStore(answer);
        // A rider who has signed out meanwhile stays signed out.
        if (next && credentials.password !== null && credentials.memberId === memberId)
          await credentials.updateUsernameAndPassword(next.username, next.password ?? credentials.password);
        return answer;
      });
    } catch (failure) {
      this.logger.log('The change failed:', String(failure));
      // The failure holds the request with its passwords, so it is not passed on as the cause.
      throw new Error(tStr('An error has occured'));
    }
  }

  /**
   * A change whose answer is lost may have been accepted. The web service then refuses the old credentials, or the
   * account shows the change.
   */
  private async answerOf<Answer>(
    send: () => Promise<Answer>,
    success: Answer,
    isShown: (member: DbMember) => boolean,
  ): Promise<Answer> {
    const wasOnline = this.online.isOnline;
    try {
      return await send();
    } catch (failure) {
      if (!wasOnline || !isUnanswered(failure)) throw failure;
      await when(() => this.online.isOnline, { timeout: PATIENCE });
      const isAccepted = await this.memberSync
        .sync()
        .then(isShown, (refusal: unknown) => isHttpClientError(refusal) && refusal.response.status === 401);
      if (isAccepted) return success;
      throw failure;
    }
  }

  /** The web service has the change already, so a synchronisation fetches it even if this write fails. */
  private async note(changes: Partial<DbMember>): Promise<void> {
    await this.members
      .updateWithCompositePromises(changes)
      .save.catch((failure: unknown) => this.logger.log('The member was not updated:', String(failure)));
  }
}

function explainEmailRefusal(code: Exclude<ChangeEmailCode, ChangeEmailCode.Changed>): string {
  switch (code) {
    case ChangeEmailCode.Error:
      return tStr('Unexpected Error');
    case ChangeEmailCode.NewWasSameAsCurrent:
      return tStr('New email is the same as old');
    case ChangeEmailCode.AlreadyInUse:
      return tStr('Email is already in use');
    case ChangeEmailCode.Invalid:
      return tStr('Invalid email sent');
    default:
      return tStr('An error has occured');
  }
}

function explainUsernameRefusal(code: Exclude<ChangeUsernameCode, ChangeUsernameCode.Changed>): string {
  switch (code) {
    case ChangeUsernameCode.Error:
      return tStr('Unexpected Error');
    case ChangeUsernameCode.InvalidLength:
      return tStr('Your username must be at least 2 and fewer than 25 characters long.');
    case ChangeUsernameCode.InvalidCharacter:
      return tStr('Invalid username. Cannot contain special characters.');
    case ChangeUsernameCode.AlreadyInUse:
      return tStr('That username is already taken.');
    default:
      return tStr('An error occurred while updating your username');
  }
}
