/*
 * Answers with a constant text, without looking at the request.
 */
import type { Resource } from '../server/Resource';

export const ping: Resource = { path: 'v1/ping', isOpen: true, get: () => ({ body: 'pong' }) };
