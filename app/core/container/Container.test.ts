/*
 * Checks which container a service takes its collaborators from, how long the service lives, and
 * what the errors say. The classes here ask for collaborators through default constructor
 * parameters, so these run only while a container builds the class. The later groups cover classes
 * that declare their own lifetime and need no binding.
 */
import { describe, expect, it, vi } from 'vitest';
import { Container } from './Container';
import { DisposableManager } from './DisposableManager';
import { inject } from './inject';
import { Token } from './Token';

class Context {
  dispose = vi.fn();
  setIsManagedByScopedContainer = vi.fn();
}
class RootService {
  constructor(readonly context = inject(Context)) {}
}
class ScreenModel {
  constructor(readonly context = inject(Context)) {}
}

/**
 * Both containers bind `Context`: the root gives a new one each time, while the scope keeps one
 * and disposes it. Which of them a service holds therefore shows where it was resolved.
 */
function rootWithScope() {
  const root = new Container();
  root.bind(Context).toSelf();
  root.bind(RootService).toSelf().asSingleton();
  root.bind(ScreenModel).toSelf();
  const scope = root.createChild();
  scope.bind(DisposableManager).toSelf().asSingleton();
  scope.bind(Context).toSelf().asScoped();
  return { root, scope };
}

describe('Container', () => {
  it('keeps what a screen owns out of services that outlive it', () => {
    const { root, scope } = rootWithScope();
    // The scope is asked, but the root holds this singleton's binding, so its `Context` comes from
    // the root.
    const service = scope.get(RootService);

    expect(service.context).not.toBe(scope.get(Context));
    expect(root.get(RootService)).toBe(service);
    // `ScreenModel` is bound in the root too, but without a scope, so it takes its `Context` from
    // the container that was asked.
    expect(scope.get(ScreenModel).context).toBe(scope.get(Context));
  });

  it('disposes a scope once, with everything it made', () => {
    const { scope } = rootWithScope();
    const context = scope.get(Context);
    scope.dispose();
    // The second call must not reach the context again.
    scope.dispose();

    expect(context.setIsManagedByScopedContainer).toHaveBeenCalledOnce();
    expect(context.dispose).toHaveBeenCalledOnce();
  });

  it('hands a parameter name to the function that makes the service', () => {
    const Logger = Token.for<string>('test.Logger');
    class Named {
      constructor(
        readonly logger = inject(Logger, 'Named'),
        readonly other = inject(Logger),
      ) {}
    }
    const container = new Container();
    // The second `inject` passes no name, so the factory gets undefined.
    container.bind(Logger).toDynamic(({ name }) => name ?? 'unnamed');

    expect(container.build(Named)).toMatchObject({ logger: 'Named', other: 'unnamed' });
  });

  it('resolves several bindings in the order of binding, and refuses to pick one', () => {
    const Step = Token.for<number>('test.Step');
    const container = new Container();
    container.bind(Step).toConstant(1);
    container.bind(Step).toConstant(2);

    // The child binds no `Step` of its own, so it uses the parent's whole list.
    expect(container.createChild().getAll(Step)).toEqual([1, 2]);
    expect(() => container.get(Step)).toThrow('More than one service is bound for test.Step');
  });

  it('names the chain that led to a missing service', () => {
    const Missing = Token.for<unknown>('test.Missing');
    class Inner {
      constructor(readonly missing = inject(Missing)) {}
    }
    class Outer {
      constructor(readonly inner = inject(Inner)) {}
    }
    const container = new Container();
    container.bind(Inner).toSelf();
    container.bind(Outer).toSelf();

    // The chain runs from the outermost service to the one that asked. The missing service itself
    // stands in front.
    expect(() => container.get(Outer)).toThrow('Nothing is bound for test.Missing (for Outer > Inner)');
  });

  it('reports a ring, and lets a lazy collaborator break it', () => {
    const container = new Container();
    class Chicken {
      constructor(readonly egg: unknown = inject(Egg)) {}
    }
    class Egg {
      constructor(readonly chicken: unknown = inject(Chicken)) {}
    }
    class LazyEgg {
      /**
       * The lazy form asks for `Chicken` only when called. By then `Chicken` has been built and
       * kept.
       */
      constructor(readonly chicken = inject.lazy<{ egg: unknown }>(Chicken)) {}
    }
    container.bind(Chicken).toSelf().asSingleton();
    container.bind(Egg).toSelf().asSingleton();
    expect(() => container.get(Chicken)).toThrow('Services need each other to be built: Chicken > Egg > Chicken');

    // `rebind` drops the earlier `Egg` binding. A second `bind` would leave two, and `get` would
    // refuse to pick one. The failed attempt above kept no `Chicken`, so it can be built now.
    container
      .rebind(Egg)
      .to(LazyEgg as never)
      .asSingleton();
    const chicken = container.get(Chicken);
    expect((chicken.egg as LazyEgg).chicken()).toBe(chicken);
  });
});

describe('a class marked as a singleton', () => {
  class Clock {
    static readonly singleton = true;
    constructor(readonly home = inject(Container)) {}
  }

  it('lives in the root container, whichever scope asks first', () => {
    const root = new Container();
    const clock = root.createChild().get(Clock);
    // The child has no binding, so the search climbs to the root, which binds the class to itself.
    // `Clock` is then built with the root as its container.
    expect(clock.home).toBe(root);
    expect(root.get(Clock)).toBe(clock);
    expect(new Container().get(Clock)).not.toBe(clock);
  });

  it('gives way to an explicit binding', () => {
    const root = new Container();
    // Passing the root explicitly keeps the default `inject` from running outside a container.
    const scripted = new Clock(root);
    root.bind(Clock).toConstant(scripted);
    expect(root.createChild().get(Clock)).toBe(scripted);
  });
});

describe('a class that belongs to a rider', () => {
  class Offers {
    static readonly belongsToRider = true;
    dispose = vi.fn();
  }
  class Screen {
    constructor(readonly offers = inject(Offers)) {}
  }

  it('has one instance for each sign-in, which the sign-out ends', () => {
    const root = new Container();
    expect(root.isBound(Offers)).toBe(false);
    expect(() => root.get(Offers)).toThrow('Offers belongs to a rider, and nobody is signed in');

    root.beginSignIn();
    // `Screen` is bound nowhere. `build` makes it from the child, and its `Offers` come from the
    // rider's container, which the root holds.
    const first = root.createChild().build(Screen).offers;
    expect(root.get(Offers)).toBe(first);
    expect(first.dispose).not.toHaveBeenCalled();

    // A new sign-in ends the previous one first, so the old instance is disposed without a call to
    // `endSignIn`.
    root.beginSignIn();
    expect(first.dispose).toHaveBeenCalledOnce();
    expect(root.get(Offers)).not.toBe(first);
    root.endSignIn();
    expect(() => root.get(Offers)).toThrow('nobody is signed in');
  });

  it('is refused to a singleton, which would keep it for the next rider, also through what the singleton builds', () => {
    class Keeper {
      static readonly singleton = true;
      /**
       * `Keeper` doesn't ask for `Offers` itself. The check follows the chain of askers past
       * `Screen`, which isn't kept, up to `Keeper`, which the root keeps.
       */
      constructor(readonly screen = inject(Container).build(Screen)) {}
    }
    class LazyKeeper {
      static readonly singleton = true;
      constructor(readonly offers = inject.lazy(Offers)) {}
    }
    class Asker {
      static readonly singleton = true;
      constructor(readonly offers = inject.ofRider(Offers)) {
        // Calling the function is allowed even during construction, because the singleton holds
        // the function and not the instance.
        offers();
      }
    }
    const root = new Container();
    root.beginSignIn();
    expect(() => root.get(Keeper)).toThrow(
      'Offers belongs to a rider, and Keeper outlives the sign-in: use inject.ofRider',
    );

    // The lazy form is refused as soon as the singleton is built, before anything calls it.
    expect(() => root.get(LazyKeeper)).toThrow('Offers needs inject.ofRider');

    const asker = root.get(Asker);
    const first = asker.offers();
    expect(asker.offers()).toBe(first);
    root.beginSignIn();
    // The same `asker` now gives the next rider's instance, since each call looks up who is signed
    // in. With nobody signed in it gives null instead of throwing.
    expect(asker.offers()).not.toBe(first);
    root.endSignIn();
    expect(asker.offers()).toBeNull();
  });
});
