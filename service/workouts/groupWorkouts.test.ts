/*
 * Plays a host, a guest and a stranger through the app's own endpoints against the service, from a
 * refused join to an accepted invitation. The steps build on one another, since later answers
 * depend on what earlier calls stored.
 */
import {
  GroupWorkoutEndpoint,
  GroupWorkoutInvitationsEndpoint,
} from '@app/domain/group-workouts/groupWorkoutEndpoints';
import { noor, robin, sam, serviceForEachTest } from '@testing/service';
import { openTestDevice } from '@testing/testDevice';
import { expect, it } from 'vitest';

const { current } = serviceForEachTest();

/**
 * Each rider gets a separate device, so the three stay signed in side by side.
 */
async function signIn({ member, password }: typeof robin) {
  const { container, login } = await openTestDevice(current.service.apiAddress);
  await login.login(member.Username, password);
  return { rooms: container.get(GroupWorkoutEndpoint), invitations: container.get(GroupWorkoutInvitationsEndpoint) };
}

it('opens a room to its host and to those who are invited', async () => {
  const [host, guest, stranger] = [await signIn(robin), await signIn(noor), await signIn(sam)];
  const { Id: roomId } = (await host.rooms.put(20401)).data;
  await expect(guest.rooms.post(roomId)).rejects.toThrow('403');
  // Inviting takes membership, and for a rider who is not in it the room counts as not found,
  // hence 404 and not 403.
  await expect(guest.invitations.putInviteMembers({ roomId, memberIds: [sam.member.Id] })).rejects.toThrow('404');

  const { data: sent } = await host.invitations.putInviteMembers({ roomId, memberIds: [noor.member.Id] });
  expect(sent).toMatchObject([{ MemberId: noor.member.Id, SenderId: robin.member.Id, IsAccepted: false }]);
  await expect(stranger.invitations.putRespondToInvitation(sent[0].Id)).rejects.toThrow('404');
  expect((await guest.invitations.getSelfInvitations()).data).toEqual(sent);
  // The order matters to toEqual: the host is there from the start and the guest is appended.
  const members = [robin.member.Id, noor.member.Id];
  expect((await guest.invitations.putRespondToInvitation(sent[0].Id)).data.MemberIds).toEqual(members);
  expect((await guest.invitations.getRoomInvitations(roomId)).data).toMatchObject([{ IsAccepted: true }]);
  // The guest is in the room already, and joining again adds no second entry.
  expect((await guest.rooms.post(roomId)).data.MemberIds).toEqual(members);
});
