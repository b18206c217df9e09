import type { Plugin } from 'vite';

/** The bundler's own code for chunks that load on demand. */
const HELPER = /vite\/preload-helper/;

/**
 * Preloads the application's chunk, which the small entry script requests at once, so that both download in parallel.
 * Everything is preloaded as a plain script, because the browser compiles a module that came by "modulepreload" anew at
 * every start.
 */
export function preloadScripts(): Plugin {
  return {
    name: 'velantor:preload-scripts',
    apply: 'build',
    transform: {
      filter: { id: HELPER },
      handler: (code) => code.replaceAll('modulepreload', 'preload'),
    },
    transformIndexHtml: {
      order: 'post',
      handler(_html, { chunk, bundle }) {
        const withImports = (file: string) => [file, ...(bundle?.[file]?.type === 'chunk' ? bundle[file].imports : [])];
        const files = (chunk?.dynamicImports ?? []).flatMap(withImports).filter((file) => file !== chunk?.fileName);
        return files.map((file) => ({
          tag: 'link',
          attrs: { rel: 'preload', as: 'script', crossorigin: true, href: `./${file}` },
          injectTo: 'head',
        }));
      },
    },
  };
}
