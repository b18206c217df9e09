import type { NotificationContent } from './ongoingNotification';

const BUTTONS = ['play', 'pause'] as const;

/**
 * A phone shows controls for a page that plays a sound, also on its lock screen. They tell the same as the notification,
 * and their button does the same. Without this it would stop the sound.
 */
export function showMediaControls(
  icon: string,
  content: NotificationContent | null,
  onPress: (pressId: string) => void,
): void {
  if (!('mediaSession' in navigator)) return;
  const { mediaSession } = navigator;
  const artwork = [{ src: icon, sizes: '192x192', type: 'image/png' }];
  mediaSession.metadata = content && new MediaMetadata({ title: content.body, artist: content.subtitle, artwork });
  const press = content && (() => onPress(content.action.pressId));
  for (const button of BUTTONS) mediaSession.setActionHandler(button, press);
}
