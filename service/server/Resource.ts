import type { Accounts } from '../accounts/Accounts';
import type { DataFile } from '../store/DataFile';
import type { Table } from '../store/Table';

export interface ServiceRequest {
  /** Who has signed in; 0 at an open resource. */
  readonly memberId: number;
  /** The named parts of the resource's path. */
  readonly parameters: Readonly<Record<string, string>>;
  readonly query: URLSearchParams;
  /** What the JSON body holds; undefined without one. */
  readonly body: unknown;
  /** The caller asks for camel-case keys. */
  readonly wantsCamelCase: boolean;
  readonly accounts: Accounts;
  readonly data: DataFile;
  /** The rows of this name that belong to the member. */
  memberTable<Row>(name: string): Table<Row>;
  readonly log: (line: string) => void;
}

export interface Answer {
  /** 200 unless told otherwise. */
  readonly status?: number;
  /** Sent as JSON. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
}

export type Handler = (request: ServiceRequest) => Answer | Promise<Answer>;
export type Method = 'get' | 'head' | 'put' | 'post' | 'delete';

/** One path of the web service, as "v1/settings" or "v2/applicationlogs/:name", with a handler for each method. */
export interface Resource extends Partial<Readonly<Record<Method, Handler>>> {
  readonly path: string;
  /** Answers everybody. */
  readonly isOpen?: true;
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

/** The body as an object; refused when it is none. */
export function readObject({ body }: ServiceRequest): Readonly<Record<string, unknown>> {
  if (typeof body === 'object' && body !== null && !Array.isArray(body)) return body as Record<string, unknown>;
  throw new Refusal(400, 'The body must be a JSON object');
}

/** A field of the body that must be a text. */
export function readText(request: ServiceRequest, field: string): string {
  const value = readObject(request)[field];
  if (typeof value === 'string') return value;
  throw new Refusal(400, `${field} must be a text`);
}
