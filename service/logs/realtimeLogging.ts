/*
 * Writes a message that a device posts into the service's log, with the level from the path and
 * the member's id.
 */
import { record, text } from '../server/input';
import { NO_CONTENT, Refusal, type Resource } from '../server/Resource';

const LEVELS = ['debug', 'info', 'warn', 'error'];
const readLine = record({ message: text(100_000) });

export const realtimeLogging: Resource = {
  path: 'v1/realtime-logging/:level',
  post: (request) => {
    const { level } = request.parameters;
    if (!LEVELS.includes(level!)) throw new Refusal(404, `There is no level ${level}`);
    // `JSON.stringify` escapes line feeds, so a message cannot spread over several lines of the
    // log.
    request.log(`${level} of member ${request.memberId}: ${JSON.stringify(readLine(request.body).message)}`);
    return NO_CONTENT;
  },
};
