/*
 * Describes how one identifier becomes a service: a target set by a `to...` method, and a scope
 * that says whether the result is kept. `resolve` returns a kept instance at once; otherwise it
 * records the resolution, checks it for a ring and runs the target inside it. That record is how
 * nested requests find their container and how errors name the chain.
 */
import type { Container } from './Container';
import { DisposableManager, isDisposable } from './DisposableManager';
import { currentResolution, describeChain, type Resolution, ResolutionError, resolveWithin } from './resolution';
import type { ConcreteClass, Identifier } from './Token';

/** The argument of a `toDynamic` factory: the container that resolves it, and the name passed to `inject`. */
export interface ResolutionContext {
  /**
   * For a singleton or scoped service this is the container that owns the binding, not the one
   * that was asked.
   */
  readonly container: Container;
  readonly name: string | undefined;
}

export interface BindingSyntax<T> {
  to(type: ConcreteClass<T>): ScopeSyntax;
  toSelf(): ScopeSyntax;
  toDynamic(create: (context: ResolutionContext) => T): ScopeSyntax;
  toConstant(value: T): void;
  /** Both identifiers then give the same service. */
  toAlias(identifier: Identifier<T>): void;
}

/** Without a scope, each resolution gives a new instance. */
export interface ScopeSyntax {
  asSingleton(): void;
  /** One instance for this container, disposed with it. */
  asScoped(): void;
}

export class Binding<T> implements BindingSyntax<T>, ScopeSyntax {
  private create: ((context: ResolutionContext) => T) | null = null;
  private isSingleton = false;
  private isScoped = false;
  /**
   * The wrapper tells "not built yet" from a service whose value is null or undefined.
   */
  private instance: { value: T } | null = null;

  constructor(
    private readonly identifier: Identifier<T>,
    private readonly owner: Container,
  ) {}

  to(type: ConcreteClass<T>): this {
    // The class is built without arguments, so its constructor parameters need defaults, such as
    // `inject(...)`.
    this.create = () => new (type as unknown as new () => T)();
    return this;
  }

  toSelf(): this {
    return this.to(this.identifier as unknown as ConcreteClass<T>);
  }

  toDynamic(create: (context: ResolutionContext) => T): this {
    this.create = create;
    return this;
  }

  toConstant(value: T): void {
    this.isSingleton = true;
    this.instance = { value };
  }

  toAlias(identifier: Identifier<T>): void {
    // The alias keeps no instance of its own unless it is given a scope. The other identifier's
    // binding decides.
    this.create = ({ container, name }) => container.get(identifier, name);
  }

  asSingleton(): void {
    this.isSingleton = true;
  }

  asScoped(): void {
    this.isSingleton = true;
    this.isScoped = true;
  }

  /**
   * For a kept service, only the name passed with the first request reaches the factory.
   */
  resolve(asked: Container, name?: string): T {
    if (this.instance) return this.instance.value;
    const parent = currentResolution();
    const container = this.isSingleton ? this.owner : asked;
    const { identifier: service, isSingleton: isKept } = this;
    const resolution: Resolution = { container, service, binding: this, isKept, parent };
    // This must come before the build, which would otherwise call itself without end.
    this.refuseRing(resolution);

    const context: ResolutionContext = { container, name };
    const created = resolveWithin(resolution, () => this.build(context, resolution));
    // Reached only if the build succeeds. After a failure nothing is kept, and the next request
    // tries again.
    if (this.isSingleton) this.instance = { value: created };
    return created;
  }

  private build(context: ResolutionContext, resolution: Resolution): T {
    if (!this.create) throw new ResolutionError(`The binding has no target: ${describeChain(resolution)}`);
    const instance = this.create(context);
    if (this.isScoped) this.leaveToScope(instance);
    return instance;
  }

  /**
   * The instance is told that a scope manages it before it is handed over for disposal. A
   * disposable one needs a `DisposableManager` bound in the owner or above it.
   */
  private leaveToScope(instance: T): void {
    const scoped = instance as { setIsManagedByScopedContainer?: () => void };
    scoped.setIsManagedByScopedContainer?.();
    if (isDisposable(instance)) this.owner.get(DisposableManager).add(instance);
  }

  private refuseRing(resolution: Resolution): void {
    for (let step = resolution.parent; step; step = step.parent) {
      // The same binding may occur twice in a chain if the containers differ, so both must match.
      if (step.binding === this && step.container === resolution.container) {
        throw new ResolutionError(`Services need each other to be built: ${describeChain(resolution)}`);
      }
    }
  }
}
