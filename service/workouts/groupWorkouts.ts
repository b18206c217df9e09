// Rooms in which riders train together. Only their members and those who are invited can see them.

import { randomUUID } from 'node:crypto';
import { workoutCatalogue } from '../catalogue/workouts';
import { integer, list, record, textId } from '../server/input';
import { type Answer, found, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';
import { inAskedCase } from '../synchronisation/synchronised';

/**
 * The host is the first of memberIds, and riders are added behind, each once. Joining stores a
 * changed copy under the same id.
 */
interface GroupWorkout {
  readonly id: string;
  readonly workoutId: number;
  readonly hostId: number;
  readonly memberIds: readonly number[];
}

/**
 * A rider has at most one invitation to a room, because those already invited are left out when
 * new ones are made. It starts unaccepted, and accepting is the one change made to it.
 */
interface Invitation {
  readonly id: string;
  readonly roomId: string;
  readonly senderId: number;
  readonly memberId: number;
  readonly isAccepted: boolean;
}

const readWorkout = record({ workoutId: integer() });
const readInvitation = record({ roomId: textId, memberIds: list(integer(), 100) });

/**
 * One table holds the rooms of all riders, so whoever reads it must check membership or an
 * invitation before answering.
 */
const rooms = ({ data }: Pick<Owner, 'data'>) => data.table<GroupWorkout>('GroupWorkout');
const invitations = ({ data }: Pick<Owner, 'data'>) => data.table<Invitation>('GroupWorkoutInvitation');

/**
 * Checks no rights itself. The resources below call ownRoom first, and join uses the result to
 * decide whether the rider may enter.
 */
function invitationsTo(owner: Owner, roomId: string): Invitation[] {
  return invitations(owner)
    .all()
    .filter((invitation) => invitation.roomId === roomId);
}

/**
 * A room that does not exist and one that the rider is not in are refused alike.
 */
function ownRoom(request: ServiceRequest, id: string): GroupWorkout {
  const room = rooms(request).get(id);
  return found(room?.memberIds.includes(request.memberId) ? room : undefined, 'group workout');
}

/**
 * Serves both joining directly and accepting an invitation. An invitation is enough whether it is
 * accepted or not, and a member, such as the host, gets in without one.
 */
function join(request: ServiceRequest, roomId: string): Answer {
  const room = found(rooms(request).get(roomId), 'group workout');
  const isInvited = invitationsTo(request, roomId).some(({ memberId }) => memberId === request.memberId);
  if (!isInvited && !room.memberIds.includes(request.memberId)) throw new Refusal(403, 'The rider is not invited');
  // The Set keeps the order and drops a repeat: members 7 and 9 stay 7 and 9 when 9 joins again.
  const joined = { ...room, memberIds: [...new Set([...room.memberIds, request.memberId])] };
  rooms(request).set(roomId, joined);
  return { body: inAskedCase(request, joined) };
}

/**
 * Here `found` is the list to answer with, and hides the imported function of that name.
 */
const answerWith = (request: ServiceRequest, found: readonly Invitation[]): Answer => ({
  body: found.map((invitation) => inAskedCase(request, invitation)),
});

export const groupWorkoutResources: readonly Resource[] = [
  {
    path: 'v1/groupworkouts',
    put: (request) => {
      const { workoutId } = readWorkout(request.body);
      // The result is not needed; the lookup refuses an unknown workout before a room is stored.
      found(workoutCatalogue().workouts.get(workoutId), 'workout');
      const { memberId } = request;
      const room: GroupWorkout = { id: randomUUID(), workoutId, hostId: memberId, memberIds: [memberId] };
      rooms(request).set(room.id, room);
      return { body: inAskedCase(request, room) };
    },
  },
  { path: 'v1/groupworkouts/join/:id', post: (request) => join(request, request.parameters.id!) },
  {
    path: 'v1/groupworkoutinvitations',
    // With a roomId, a member sees everybody's invitations to that room. Without one, riders see
    // their own to all rooms, accepted ones included.
    get: (request) => {
      const roomId = request.query.get('roomId');
      if (roomId !== null) return answerWith(request, invitationsTo(request, ownRoom(request, roomId).id));
      const all = invitations(request).all();
      return answerWith(
        request,
        all.filter(({ memberId }) => memberId === request.memberId),
      );
    },
    put: (request) => {
      const { roomId, memberIds } = readInvitation(request.body);
      const room = ownRoom(request, roomId);
      // Members count as invited too, so the host gets no invitation to a room of their own. If 9
      // is invited already, a request for 4, 4 and 9 adds only 4.
      const invited = new Set([...room.memberIds, ...invitationsTo(request, roomId).map(({ memberId }) => memberId)]);
      const added = [...new Set(memberIds)].filter((id) => !invited.has(id));
      for (const memberId of added) {
        const id = randomUUID();
        invitations(request).set(id, { id, roomId, senderId: request.memberId, memberId, isAccepted: false });
      }
      // The answer holds the room's earlier invitations as well as the new ones.
      return answerWith(request, invitationsTo(request, roomId));
    },
  },
  {
    // Responding accepts the invitation, which opens the room to the rider.
    path: 'v1/groupworkoutinvitations/:id',
    put: (request) => {
      const invitation = invitations(request).get(request.parameters.id!);
      // An invitation to someone else is treated like a missing one.
      const own = found(invitation?.memberId === request.memberId ? invitation : undefined, 'invitation');
      invitations(request).set(own.id, { ...own, isAccepted: true });
      return join(request, own.roomId);
    },
  },
];
