import type { Plugin } from 'vite';

/** The page's own script is small and asks for the application at once: the browser may fetch both together. */
export function preloadApplication(): Plugin {
  return {
    name: 'velantor:preload-application',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (_html, { chunk }) =>
        (chunk?.dynamicImports ?? []).map((file) => ({
          tag: 'link',
          attrs: { rel: 'modulepreload', crossorigin: true, href: `./${file}` },
          injectTo: 'head',
        })),
    },
  };
}
