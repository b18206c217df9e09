import type { View } from 'react-native';

/** The width in pixels at which social networks show a picture without scaling it. */
const PICTURE_WIDTH = 1080;

/** Takes a PNG of a mounted view as it is laid out, whatever scales or clips it on the screen. */
export async function captureView(view: View | null): Promise<Blob> {
  if (!(view instanceof HTMLElement)) throw new Error('The view is not mounted');
  const [{ domToBlob }] = await Promise.all([import('modern-screenshot'), document.fonts.ready]);
  const { offsetWidth: width, offsetHeight: height } = view;
  return domToBlob(view, { type: 'image/png', width, height, scale: PICTURE_WIDTH / width });
}
