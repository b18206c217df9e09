import { Roles } from './Roles';

/** The roles that a member holds. Being an administrator implies no other role. */
export class MemberRoles {
  private readonly held: ReadonlySet<string>;

  constructor(roles: readonly string[]) {
    this.held = new Set(roles);
  }

  get isAdmin(): boolean {
    return this.has(Roles.Admin);
  }

  has(role: string): boolean {
    return this.held.has(role);
  }

  every(roles: readonly string[]): boolean {
    return roles.every((role) => this.has(role));
  }

  any(roles: readonly string[]): boolean {
    return roles.some((role) => this.has(role));
  }
}
