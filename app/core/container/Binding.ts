import type { Container } from './Container';
import { DisposableManager, isDisposable } from './DisposableManager';
import { currentResolution, describeChain, type Resolution, ResolutionError, resolveWithin } from './resolution';
import type { ConcreteClass, Identifier } from './Token';

/** What a function bound with `toDynamic` is told: who was asked, and the name that the asking parameter carries. */
export interface ResolutionContext {
  readonly container: Container;
  readonly name: string | undefined;
}

export interface BindingSyntax<T> {
  to(type: ConcreteClass<T>): ScopeSyntax<T>;
  toSelf(): ScopeSyntax<T>;
  toDynamic(create: (context: ResolutionContext) => T): ScopeSyntax<T>;
  toConstant(value: T): void;
  /** Both identifiers then give the same service. */
  toAlias(identifier: Identifier<T>): void;
}

/** Without a scope, each resolution gives a new instance. */
export interface ScopeSyntax<T> {
  asSingleton(): ScopeSyntax<T>;
  /** One instance for this container, disposed with it. */
  asScoped(): ScopeSyntax<T>;
  onActivation(activate: (instance: T, context: ResolutionContext) => T): ScopeSyntax<T>;
}

export class Binding<T> implements BindingSyntax<T>, ScopeSyntax<T> {
  private create: ((context: ResolutionContext) => T) | null = null;
  private activate: ((instance: T, context: ResolutionContext) => T) | null = null;
  private isSingleton = false;
  private instance: { value: T } | null = null;

  constructor(
    private readonly identifier: Identifier<T>,
    private readonly owner: Container,
  ) {}

  to(type: ConcreteClass<T>): this {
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
    this.create = ({ container, name }) => container.get(identifier, name);
  }

  asSingleton(): this {
    this.isSingleton = true;
    return this;
  }

  asScoped(): this {
    return this.asSingleton().onActivation((instance, { container }) => {
      const scoped = instance as { setIsManagedByScopedContainer?: () => void };
      scoped.setIsManagedByScopedContainer?.();
      if (isDisposable(instance)) container.get(DisposableManager).add(instance);
      return instance;
    });
  }

  onActivation(activate: (instance: T, context: ResolutionContext) => T): this {
    const earlier = this.activate;
    this.activate = earlier ? (instance, context) => activate(earlier(instance, context), context) : activate;
    return this;
  }

  resolve(asked: Container, name?: string): T {
    if (this.instance) return this.instance.value;
    const parent = currentResolution();
    const container = this.isSingleton ? this.owner : asked;
    const resolution: Resolution = { container, service: this.identifier, binding: this, parent };
    this.refuseRing(resolution);

    const context: ResolutionContext = { container, name };
    const created = resolveWithin(resolution, () => this.build(context, resolution));
    if (this.isSingleton) this.instance = { value: created };
    return created;
  }

  private build(context: ResolutionContext, resolution: Resolution): T {
    if (!this.create) throw new ResolutionError(`The binding has no target: ${describeChain(resolution)}`);
    const instance = this.create(context);
    return this.activate ? this.activate(instance, context) : instance;
  }

  private refuseRing(resolution: Resolution): void {
    for (let step = resolution.parent; step; step = step.parent) {
      if (step.binding === this && step.container === resolution.container) {
        throw new ResolutionError(`Services need each other to be built: ${describeChain(resolution)}`);
      }
    }
  }
}
