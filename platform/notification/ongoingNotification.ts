import { browserAppState } from '../app-state/browserAppState';
import { OneAtATime } from '../scheduling/OneAtATime';
import { showMediaControls } from './mediaControls';

export interface NotificationContent {
  readonly body: string;
  readonly subtitle?: string;
  readonly action: { readonly title: string; readonly pressId: string };
}

/** One silent notification with one button, updated in place. No call fails: a rider may refuse notifications. */
export interface OngoingNotification {
  show(content: NotificationContent): void;
  stop(): void;
}

/** What the service worker posts to the page when the button is pressed. */
export interface NotificationPress {
  readonly tag: string;
  readonly pressId: string;
}

const ICON = './icons/icon-192.png';

/** A desktop would lay the notification over the page, so it is shown only while the page is hidden. */
export function startOngoingNotification(tag: string, onPress: (pressId: string) => void): OngoingNotification {
  if (!('Notification' in window && 'serviceWorker' in navigator)) return { show() {}, stop() {} };
  let content: NotificationContent | null = null;
  let isShown = false;
  const updates = new OneAtATime();

  const apply = async () => {
    const wanted = browserAppState.current === 'background' && Notification.permission === 'granted' && content;
    if (!wanted && !isShown) return;
    const registration = await navigator.serviceWorker.getRegistration();
    if (!registration?.active) return;
    isShown = Boolean(wanted);
    if (!wanted) return (await registration.getNotifications({ tag })).forEach((each) => each.close());
    const actions = [{ action: wanted.action.pressId, title: wanted.action.title }];
    const options = { tag, body: wanted.subtitle, icon: ICON, silent: true, requireInteraction: true, actions };
    await registration.showNotification(wanted.body, options);
  };
  const complain = (failure: unknown) => console.warn('the notification failed', failure);
  // Updates run in order, so that a late one cannot bring a stopped notification back.
  const update = () => {
    if (browserAppState.current === 'background') showMediaControls(ICON, content, onPress);
    updates.run(apply).catch(complain);
  };
  const hear = ({ data }: MessageEvent<NotificationPress | null>) => {
    if (data?.tag === tag) onPress(data.pressId);
  };

  if (Notification.permission === 'default') Notification.requestPermission().catch(complain);
  navigator.serviceWorker.addEventListener('message', hear);
  const stopFollowing = browserAppState.onChange(update);
  return {
    show(changed) {
      content = changed;
      update();
    },
    stop() {
      stopFollowing();
      navigator.serviceWorker.removeEventListener('message', hear);
      content = null;
      showMediaControls(ICON, null, onPress);
      update();
    },
  };
}
