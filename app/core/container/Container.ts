import { Binding, type BindingSyntax } from './Binding';
import { DisposableManager } from './DisposableManager';
import { currentResolution, describeChain, type Resolution, ResolutionError, resolveWithin } from './resolution';
import { belongsToRider, type Identifier, identifierName, Token } from './Token';

/** The container itself: the application's, a screen's, or that of one synchronisation run. */
export const ContainerType = Token.for<Container>('Container');

/**
 * Holds the services of the application, of one screen, or of one synchronisation run.
 *
 * A singleton takes its collaborators from the container that holds its binding, so nothing that a screen
 * owns ends up inside a service that outlives the screen. Everything else takes them from the container that was asked.
 *
 * A class that declares `static readonly singleton = true`, or inherits it, needs no binding: the root container binds
 * it at the first request, so it is loaded with the code that uses it. An explicit binding takes precedence.
 *
 * A class that declares `static readonly belongsToRider = true` is bound in the same way, but lives only until the
 * sign-out: the next rider gets another instance. Screens and rides may hold one, because they end before that. A
 * singleton may not ask for one while it is built. It uses `inject.ofRider`, which gives the present rider's.
 */
export class Container {
  private readonly bindings = new Map<Identifier<unknown>, Binding<unknown>[]>();
  /** Only the root container has one, and only while somebody is signed in. */
  private rider: Container | null = null;

  constructor(readonly parent: Container | null = null) {
    this.bind(Container).toConstant(this);
    this.bind(ContainerType).toConstant(this);
  }

  /** Adds a binding. Several bindings of one identifier are resolved together with `getAll`. */
  bind<T>(identifier: Identifier<T>): BindingSyntax<T> {
    const binding = new Binding<T>(identifier, this);
    const bound = this.bindings.get(identifier);
    if (bound) bound.push(binding as Binding<unknown>);
    else this.bindings.set(identifier, [binding as Binding<unknown>]);
    return binding;
  }

  /** Replaces whatever this container binds for the identifier. */
  rebind<T>(identifier: Identifier<T>): BindingSyntax<T> {
    this.bindings.delete(identifier);
    return this.bind(identifier);
  }

  isBound(identifier: Identifier<unknown>): boolean {
    if (this.bindings.has(identifier)) return true;
    if (this.parent) return this.parent.isBound(identifier);
    return belongsToRider(identifier) ? this.rider !== null : bindsItself(identifier);
  }

  get<T>(identifier: Identifier<T>, name?: string): T {
    const found = this.find(identifier);
    if (found.length === 1) return found[0]!.resolve(this, name);
    const problem = found.length === 0 ? 'Nothing is bound for' : 'More than one service is bound for';
    const asker = currentResolution();
    throw new ResolutionError(
      `${problem} ${identifierName(identifier)}${asker ? ` (for ${describeChain(asker)})` : ''}`,
    );
  }

  /** Every service bound for the identifier, in the order of binding; none gives an empty list. */
  getAll<T>(identifier: Identifier<T>): T[] {
    return this.find(identifier).map((binding) => binding.resolve(this));
  }

  /** Builds a class that nothing binds, with its collaborators from this container. */
  build<T>(type: new () => T): T {
    const parent = currentResolution();
    const resolution: Resolution = { container: this, service: type, binding: null, isKept: false, parent };
    return resolveWithin(resolution, () => new type());
  }

  createChild(): Container {
    return new Container(this);
  }

  /** Begins the life of what belongs to a rider. The sign-in calls it on the root container. */
  beginSignIn(): void {
    this.endSignIn();
    this.rider = createScopedContainer(this);
  }

  endSignIn(): void {
    const { rider } = this;
    this.rider = null;
    rider?.dispose();
  }

  /** Releases what this container made with `asScoped`, in the order in which it was made. */
  dispose(): void {
    if (this.bindings.has(DisposableManager)) this.get(DisposableManager).disposeAll();
  }

  private find<T>(identifier: Identifier<T>): Binding<T>[] {
    const own = this.bindings.get(identifier);
    if (own) return own as Binding<T>[];
    if (this.parent) return this.parent.find(identifier);
    if (belongsToRider(identifier)) return this.findOfRider(identifier);
    if (!bindsItself(identifier)) return [];
    this.bind(identifier).toSelf().asSingleton();
    return this.find(identifier);
  }

  private findOfRider<T>(identifier: Identifier<T>): Binding<T>[] {
    const name = identifierName(identifier);
    for (let asker = currentResolution(); asker; asker = asker.parent) {
      if (asker.isKept && asker.container === this) {
        const keeper = identifierName(asker.service);
        throw new ResolutionError(`${name} belongs to a rider, and ${keeper} outlives the sign-in: use inject.ofRider`);
      }
    }
    if (!this.rider) throw new ResolutionError(`${name} belongs to a rider, and nobody is signed in`);
    const { bindings } = this.rider;
    if (!bindings.has(identifier)) this.rider.bind(identifier).toSelf().asScoped();
    return bindings.get(identifier) as Binding<T>[];
  }
}

export function createScopedContainer(parent: Container): Container {
  const scope = parent.createChild();
  scope.bind(DisposableManager).toSelf().asSingleton();
  return scope;
}

function bindsItself(identifier: Identifier<unknown>): boolean {
  return 'singleton' in identifier && identifier.singleton === true;
}
