/*
 * Checks what a device can read and change of a member through `v4/members`, and the separate
 * routes for the address, the user name and the password. Most cases send a record and compare the
 * answer, or a second read, with what was there before. They rename riders and change passwords,
 * so they rely on `serviceForEachTest` to begin each time with the same riders.
 */
import { noor, robin, sam, serviceForEachTest, tokenOf } from '@testing/service';
import { readFile } from 'node:fs/promises';
import { describe, expect, it } from 'vitest';

const { call, current } = serviceForEachTest();

describe('the member', () => {
  it('takes what a device may change, and keeps what is its own', async () => {
    const { body: before } = await call('GET', 'v4/members');
    // Of these, only `Updated` and `FirstName` are taken over. The role and the user name stay as
    // stored, and `LastAppContact` comes back as a time although null was sent.
    const sent = {
      ...before,
      Updated: '2025-12-01T10:00:00.000Z',
      FirstName: 'Rob',
      Roles: ['Admin'],
      Username: 'noor',
      LastAppContact: null,
    };
    await call('PUT', 'v4/members', sent);
    const { body: after } = await call('GET', 'v4/members');
    expect(after).toEqual({ ...before, Updated: sent.Updated, FirstName: 'Rob', LastAppContact: expect.any(String) });
  });

  it.each([
    { Ftp: 'strong' },
    { Ftp: -5 },
    { FtpUpdated: 'yesterday' },
    { DateOfBirth: '+275760-09-13T00:00:00.000Z' },
    { AvatarUrl: 'javascript:alert(1)' },
    { TzdbIdentifier: 'Mars/Olympus' },
  ])('refuses %j, and what came with it', async (change) => {
    // The valid first name is sent along to show that a single bad field refuses the whole record:
    // the name is still Robin afterwards.
    expect((await call('PUT', 'v4/members', { FirstName: 'Rob', ...change })).status).toBe(400);
    expect((await call('GET', 'v4/members')).body.FirstName).toBe('Robin');
  });

  it('cuts a stamp in the future back to its own time', async () => {
    const future = '9999-01-01T00:00:00.000Z';
    // The FTP of 270 is accepted and only its stamp is cut back. Since the newer FTP wins, a stamp
    // left in the year 9999 would shut out later values.
    const { status, body } = await call('PUT', 'v4/members', { Updated: future, Ftp: 270, FtpUpdated: future });
    expect([status, body.Ftp]).toEqual([200, 270]);
    for (const stamp of [body.Updated, body.FtpUpdated]) expect(Date.parse(stamp)).toBeLessThanOrEqual(Date.now());
  });

  it('takes only the named fields of a member that a device knew of old', async () => {
    const { body: old } = await call('GET', 'v4/members');
    await call('PUT', 'v4/members', { ...old, LastName: 'Hale' });
    // `old` still has the former last name, but `ChangedFields` names only the first name, so Hale
    // survives.
    await call('PUT', 'v4/members', { ...old, FirstName: 'Bo', ChangedFields: ['FirstName'] });
    expect((await call('GET', 'v4/members')).body).toMatchObject({ FirstName: 'Bo', LastName: 'Hale' });
  });

  it('takes a name or an address back only where it is free, and keeps the one that the device signs in with', async () => {
    // Each call signs in under the name it is given, because an earlier call may have changed
    // which names work.
    const bringBack = async (names: object, signInName: string) => {
      const ChangedFields = ['Email', 'Username'];
      const { status, body } = await call(
        'PUT',
        'v4/members',
        { ...names, ChangedFields },
        tokenOf(signInName, robin.password),
      );
      return [status, body.Username, body.Email];
    };
    const { Email } = robin.member;
    // Both belong to Noor, so neither is taken. The request still succeeds and answers with
    // Robin's own.
    expect(await bringBack({ Username: 'Noor', Email: noor.member.Email }, 'robin')).toEqual([200, 'robin', Email]);
    // A space at the end does not make a taken name free.
    expect(await bringBack({ Username: 'Noor ', Email }, Email)).toEqual([200, 'robin', Email]);
    // The name `rob` is free, but this device signs in as `robin` and would be locked out by the
    // change. Only the address moves.
    expect(await bringBack({ Username: 'rob', Email: 'r@x.org' }, 'robin')).toEqual([200, 'robin', 'r@x.org']);
    expect((await call('GET', 'v4/members', undefined, tokenOf(Email, robin.password))).status).toBe(401);
    // Now the device signs in with the address, so the roles are swapped: the user name changes
    // and the address stays.
    expect(await bringBack({ Username: 'rob', Email }, 'r@x.org')).toEqual([200, 'rob', 'r@x.org']);
  });

  it('counts as new until a device says that its rider has been through the introduction', async () => {
    // The record has null for `LastAppContact` in each call, so the list of changed fields alone
    // decides whether it counts.
    const change = (ChangedFields: string[]) =>
      call('PUT', 'v4/members', { ...sam.member, LastAppContact: null, ChangedFields }, tokenOf('sam', sam.password));
    expect((await change(['IsMetric'])).body.LastAppContact).toBeNull();
    const { LastAppContact } = (await change(['LastAppContact'])).body;
    expect(LastAppContact).toEqual(expect.any(String));
    // The null that comes along here must not clear the time that was set before.
    expect((await change(['IsMetric'])).body.LastAppContact).toBe(LastAppContact);
  });

  it('keeps the newer FTP, and lets other devices notice what an older record changed', async () => {
    const { body: old } = await call('GET', 'v4/members');
    const fresh = { ...old, Updated: '2025-12-02T00:00:00.000Z', Ftp: 260, FtpUpdated: '2025-12-02T00:00:00.000Z' };
    await call('PUT', 'v4/members', fresh);
    // The older record brings back the former FTP, which loses to the 260 of 2 December, while its
    // `IsMetric` is taken. The result needs a later stamp than `fresh`, or a device that holds
    // `fresh` could not tell that something has changed.
    const { body: merged } = await call('PUT', 'v4/members', { ...old, IsMetric: false });
    expect(merged).toMatchObject({ Ftp: 260, IsMetric: false });
    expect(Date.parse(merged.Updated)).toBeGreaterThan(Date.parse(fresh.Updated));
  });

  // Only `Result` 1 comes with the new value. With the other codes the answer holds the address or
  // name that is still in force.
  it.each([
    ['v1/emailchange', 'new@velantor.example', { Result: 1, ResultEmail: 'new@velantor.example' }],
    ['v1/emailchange', robin.member.Email, { Result: 2, ResultEmail: robin.member.Email }],
    ['v1/emailchange', noor.member.Email, { Result: 3, ResultEmail: robin.member.Email }],
    ['v1/emailchange', 'nowhere', { Result: 4, ResultEmail: robin.member.Email }],
    ['v1/usernamechange', '12345', { Result: 1, ResultUsername: '12345' }],
    ['v1/usernamechange', 'a', { Result: 2, ResultUsername: 'robin' }],
    ['v1/usernamechange', 'a\u0007bc', { Result: 3, ResultUsername: 'robin' }],
    ['v1/usernamechange', 'Noor', { Result: 4, ResultUsername: 'robin' }],
  ])('answers %s to %j', async (path, name, expected) => {
    expect((await call('POST', path, name)).body).toEqual(expected);
    // A new user name has to count for signing in as well: the old one gives 401, the new one
    // works with the same password.
    if ((expected as { ResultUsername?: string }).ResultUsername === '12345') {
      expect((await call('GET', 'v4/members')).status).toBe(401);
      expect((await call('GET', 'v4/members', undefined, tokenOf('12345', robin.password))).status).toBe(200);
    }
  });

  it('changes the password for whoever knows the current one', async () => {
    // The new password has a colon, which also parts name and password in Basic authentication,
    // and a letter outside ASCII. Both have to survive signing in.
    const change = (CurrentPassword: string) =>
      call('POST', 'v1/passwordchange', { CurrentPassword, NewPassword: 'neu:ß' });
    // A wrong current password is answered with `false` and status 200, not with an error status.
    expect(await change('wrong')).toMatchObject({ status: 200, body: false });
    expect(await change(robin.password)).toMatchObject({ status: 200, body: true });
    expect((await call('GET', 'v4/members')).status).toBe(401);
    expect((await call('GET', 'v4/members', undefined, tokenOf('robin', 'neu:ß'))).status).toBe(200);
    // The file is read after the service has stopped, and as raw text, so a password stored in
    // readable form would be found.
    await current.service.stop();
    expect(await readFile(current.dataFile, 'utf8')).not.toMatch(/neu:ß|up-the-long-hill/);
  });
});
