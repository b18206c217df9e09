import type { Accounts } from '../accounts/Accounts';
import type { Owner } from '../store/Store';

/** `memberId` tells who has signed in; it is 0 at an open resource. */
export interface ServiceRequest extends Owner {
  /** The named parts of the resource's path. */
  readonly parameters: Readonly<Record<string, string>>;
  readonly query: URLSearchParams;
  /** What the JSON body holds; undefined without one. */
  readonly body: unknown;
  /** The caller asks for camel-case keys. */
  readonly wantsCamelCase: boolean;
  readonly accounts: Accounts;
  /** Whether the caller has signed in with this name or e-mail address. */
  readonly signsInWith: (name: string) => boolean;
  readonly log: (line: string) => void;
}

export interface Answer {
  /** By default 200. */
  readonly status?: number;
  /** Sent as JSON. A buffer holds JSON already. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
}

export const NO_CONTENT: Answer = { status: 204 };

/** Runs in a transaction of its own: when it throws, nothing has changed. */
export type Handler = (request: ServiceRequest) => Answer;
export type Method = 'get' | 'head' | 'put' | 'post' | 'delete';

/** One path of the web service, as "v1/settings" or "v2/applicationlogs/:name", with a handler for each method. */
export interface Resource extends Partial<Readonly<Record<Method, Handler>>> {
  readonly path: string;
  /** Answers everybody. */
  readonly isOpen?: true;
  /** Takes whole rides or log files. A large body anywhere else is a mistake or an attack, and is not read. */
  readonly takesFiles?: true;
}

/** Thrown by a handler to refuse a request. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

/** Refuses with 404 when a look-up gave nothing. Another member's row looks the same as one that never was. */
export function found<Row>(row: Row | undefined, kind: string): Row {
  if (row === undefined) throw new Refusal(404, `There is no such ${kind}`);
  return row;
}
