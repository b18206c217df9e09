/*
 * Writes a device's message to the service's log, under a level named in the path.
 */
import { readText, Refusal, type Resource } from '../server/Resource';

const LEVELS = ['debug', 'info', 'warn', 'error'];

export const realtimeLogging: Resource = {
  path: 'v1/realtime-logging/:level',
  post: (request) => {
    const { level } = request.parameters;
    if (!LEVELS.includes(level!)) throw new Refusal(404, `There is no level ${level}`);
    // As JSON, a message with line breaks stays on one line.
    request.log(`${level} of member ${request.memberId}: ${JSON.stringify(readText(request, 'message'))}`);
    return { status: 204 };
  },
};
