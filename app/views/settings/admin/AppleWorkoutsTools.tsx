/*
 * Offers buttons that remove or push the watch workouts and one that triggers a test event. The
 * two workout actions share one status, which follow moves from busy to the outcome, or back to
 * idle on failure. The event button has its own flag, which is lifted when a message arrives on
 * the bus, and the message's text is shown for a few seconds.
 */
import { BannerService } from '@app/components/banners/BannerService';
import Button from '@app/components/buttons/Button';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { tStr } from '@app/core/translation/tStr';
import { AppleWorkoutService } from '@app/domain/watch/AppleWorkoutService';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * In milliseconds.
 */
const MESSAGE_DURATION = 5000;

export function AppleWorkoutsTools() {
  useSubscribeToLanguageChanges();
  const watch = useContainer(AppleWorkoutService);
  const bus = useContainer(MessageBus);
  const banners = useContainer(BannerService);
  // One value for both actions, so they cannot run together, and finishing one makes the other
  // available again: after 'removed', a successful push sets 'pushed', and the remove button can
  // be pressed once more.
  const [status, setStatus] = useState<'idle' | 'busy' | 'pushed' | 'removed'>('idle');
  const [waitingForEvent, setWaitingForEvent] = useState(false);
  const [busMessage, setBusMessage] = useState<string | null>(null);

  // Both subscriptions share the timer, which lives as long as the effect.
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const show = (text: string) => {
      setWaitingForEvent(false);
      setBusMessage(`Bus Message: ${text}`);
      // Stops the previous countdown. With messages at 0 and 3 seconds, the first timer would
      // otherwise remove the second message at 5 seconds instead of 8.
      clearTimeout(timer);
      timer = setTimeout(() => setBusMessage(null), MESSAGE_DURATION);
    };
    const subscriptions = [
      bus.subscribe(MessageTypes.NativeExternalWorkoutsUpdated, ({ type }) => show(type)),
      bus.subscribe(MessageTypes.NativeDummyEvent, ({ type, data }) => show(`${type}, data: ${JSON.stringify(data)}`)),
    ];
    // Without this cleanup, the timer and the handlers would go on setting state after the
    // component has gone.
    return () => {
      clearTimeout(timer);
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, [bus]);

  // Takes a change that is already running. Its failure ends here in a banner, and idle lets the
  // user try again.
  const follow = (change: Promise<void>, outcome: 'pushed' | 'removed') => {
    setStatus('busy');
    change.then(
      () => setStatus(outcome),
      (failure: unknown) => {
        setStatus('idle');
        banners.calendar.show(`The Watch Call Failed: ${String(failure)}`, true);
      },
    );
  };
  // The flag is set before the call, so an event that comes back at once still clears it. Either
  // of the two subscribed messages does so.
  const trigger = () => {
    setWaitingForEvent(true);
    watch.triggerEvent(MessageTypes.NativeDummyEvent, { data: 'some-data' });
  };
  const [busy, pushed, removed] = [status === 'busy', status === 'pushed', status === 'removed'];
  return (
    <View style={styles.section}>
      <Heading level="6" color="temp" text="Apple Workouts" />
      <Button
        size="small"
        type="temp"
        text={removed ? 'Removed VL Watch Workouts' : 'Remove All VL Watch Workouts'}
        isDisabled={busy || removed}
        onPress={() => follow(watch.removeAllWorkouts(), 'removed')}
      />
      {removed && <CapsLabel color="temp" text={tStr('Workouts Removed')} />}
      <Button
        size="small"
        type="temp"
        text={pushed ? 'Planned Workouts Pushed' : 'Push Planned Workouts to Watch'}
        isDisabled={busy || pushed}
        onPress={() => follow(watch.pushPlannedWorkouts(), 'pushed')}
      />
      {pushed && <CapsLabel color="temp" text={tStr('Workouts Pushed')} />}
      <Button size="small" type="temp" text="Trigger Event (Dev)" isDisabled={waitingForEvent} onPress={trigger} />
      {busMessage && <CapsLabel color="temp" text={busMessage} />}
    </View>
  );
}

const styles = StyleSheet.create({ section: { gap: 8, marginBottom: 32 } });
