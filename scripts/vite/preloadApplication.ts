import type { Plugin } from 'vite';

/** The page's own script is small and asks for the application at once: the browser may fetch both together. */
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
