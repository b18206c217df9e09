import { withTimeOut } from '@app/core/tools/timing';
import { whenIdle } from '@platform/scheduling/whenIdle';
import { type ComponentType, type FunctionComponent, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Loading } from './Loading';

/** In milliseconds. The browser itself would wait for minutes. What arrives later is shown at the next try. */
const TIME_OUT = 30_000;

export class LoadFailed extends Error {
  override readonly name = 'LoadFailed';
}

export type ComponentLoader<Props> = () => Promise<ComponentType<Props>>;

export interface OnDemandComponent<Props> extends FunctionComponent<Props> {
  /** Once this has resolved, the component renders at once and needs no network. It rejects with `LoadFailed`. */
  preload(): Promise<void>;
  /** The next mount loads again. */
  forget(): void;
}

const preloads: (() => Promise<void>)[] = [];

/**
 * Loads every component that was made on demand, and those that its code makes in turn, one at a time while the page is
 * idle. What fails is loaded when it is shown.
 */
export async function preloadAll(): Promise<void> {
  // An array can grow while it is walked through.
  for (const preload of preloads) {
    await new Promise<void>((resolve) => whenIdle(async () => resolve()));
    await preload().catch(() => {});
  }
}

/**
 * Makes a component whose code is loaded when it is first rendered. A failure goes to the nearest error boundary, and
 * the next mount loads again. React's `lazy` would remember the failure, and holds its fallback for 300 ms.
 */
export function onDemand<Props extends object>(
  load: ComponentLoader<Props>,
  whileLoading: ReactNode = <Pending />,
): OnDemandComponent<Props> {
  let Loaded: ComponentType<Props> | null = null;

  async function preload(): Promise<void> {
    try {
      Loaded ??= await withTimeOut(load(), TIME_OUT);
    } catch (cause) {
      throw new LoadFailed(`A component could not be loaded: ${String(cause)}`, { cause });
    }
  }

  function OnDemand(props: Props) {
    const [outcome, setOutcome] = useState<'loading' | 'loaded' | LoadFailed>(Loaded ? 'loaded' : 'loading');
    useEffect(() => {
      if (outcome === 'loading') preload().then(() => setOutcome('loaded'), setOutcome);
    }, [outcome]);
    if (outcome instanceof LoadFailed) throw outcome;
    return Loaded ? <Loaded {...props} /> : whileLoading;
  }

  preloads.push(preload);
  return Object.assign(OnDemand, { preload, forget: () => void (Loaded = null) });
}

function Pending() {
  return (
    <View style={styles.pending}>
      <Loading />
    </View>
  );
}

const styles = StyleSheet.create({
  // A sheet is only as tall as its content.
  pending: { flexGrow: 1, minHeight: 160 },
});
