/** Only the host knows how to take a service's sheet. */
export const __setHost: unique symbol = Symbol('setHost');
