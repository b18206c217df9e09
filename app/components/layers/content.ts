import type { ComponentType } from 'react';

/** A component for a layer to show. Its props may be left out only where it requires none. */
export type Content<Props> = { readonly component: ComponentType<Props> } & (object extends Props
  ? { readonly props?: NoInfer<Props> }
  : { readonly props: NoInfer<Props> });

/** The same rule for the arguments that follow a component: its props, then `Rest`. */
export type PropsArgument<Props, Rest extends unknown[]> = object extends Props
  ? [props?: NoInfer<Props>, ...Rest]
  : [props: NoInfer<Props>, ...Rest];
