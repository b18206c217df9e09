import type { View } from 'react-native';

/** The width in pixels at which social networks show a picture without scaling it. */
const PICTURE_WIDTH = 1080;
/** In milliseconds. The share sheet opens only within a few seconds of the press. */
const PATIENCE = 3000;

/**
 * Takes a PNG of a mounted view as it is laid out, whatever scales or clips it on the screen. It waits for the parts
 * that say with `aria-busy` that they are still loading.
 */
export async function captureView(view: View | null): Promise<Blob> {
  if (!(view instanceof HTMLElement)) throw new Error('The view is not mounted');
  const [{ domToBlob }, fonts] = await Promise.all([
    import('modern-screenshot'),
    inlineFonts(),
    document.fonts.ready,
    untilLoaded(view),
  ]);
  const { offsetWidth: width, offsetHeight: height } = view;
  // The library copies only styles that differ from an element's defaults. It asks Firefox for these too early, and so
  // takes headings for having no margins by default.
  const cssText = `${fonts}\n* { margin: 0 }`;
  return domToBlob(view, { type: 'image/png', width, height, scale: PICTURE_WIDTH / width, font: { cssText } });
}

async function untilLoaded(view: HTMLElement): Promise<void> {
  const end = performance.now() + PATIENCE;
  while (view.querySelector('[aria-busy="true"]') && performance.now() < end)
    await new Promise((next) => setTimeout(next, 50));
}

/** The library would find the font files through a base element, which the content security policy forbids. */
async function inlineFonts(): Promise<string> {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules]);
  const faces = rules.filter((rule) => rule instanceof CSSFontFaceRule);
  return (await Promise.all(faces.map(inlineFont))).join('\n');
}

async function inlineFont({ cssText, parentStyleSheet }: CSSFontFaceRule): Promise<string> {
  const path = /url\("(.+?)"\)/.exec(cssText)?.[1];
  if (!path) return cssText;
  const file = await (await fetch(new URL(path, parentStyleSheet?.href ?? location.href))).arrayBuffer();
  const base64 = btoa(Array.from(new Uint8Array(file), (byte) => String.fromCharCode(byte)).join(''));
  return cssText.replace(path, `data:font/woff2;base64,${base64}`);
}
