import type { Plugin } from 'vite';

/**
 * Preloads the application's chunk, which the small entry script requests at once, so that both download in parallel.
 */
export function preloadApplication(): Plugin {
  return {
    name: 'velantor:preload-application',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_html, { chunk, bundle }) {
        const withImports = (file: string) => [file, ...(bundle?.[file]?.type === 'chunk' ? bundle[file].imports : [])];
        const files = (chunk?.dynamicImports ?? []).flatMap(withImports).filter((file) => file !== chunk?.fileName);
        return files.map((file) => ({
          tag: 'link',
          attrs: { rel: 'modulepreload', crossorigin: true, href: `./${file}` },
          injectTo: 'head',
        }));
      },
    },
  };
}
