/*
 * Provides the two watch controls for a workout's details: an invitation to set up the connection
 * and a button that pushes one workout. Both follow the same watch permission, and they exclude
 * each other: the invitation disappears with the authorization that brings the button. The
 * invitation can also be dismissed, which is kept in a member setting. The button holds its
 * progress in local state and reports each outcome through tracking.
 */
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import Button from '@app/components/buttons/Button';
import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { FooterActivityButton } from '@app/components/side-panel/blocks/FooterActivityButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { AppleWorkoutService } from '@app/domain/watch/AppleWorkoutService';
import { WorkoutKitAuthState } from '@app/domain/watch/permissionStates';
import { AppleSyncSetupOverview } from '@app/slots/watch';
import { WatchCheckmarkIcon, WatchIcon } from '@app/widgets/calendar-cards/cardIcons';
import { useWatchPermission } from '@app/widgets/watch/useWatchPermission';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

export function AppleSyncSetupCTA() {
  useSubscribeToLanguageChanges();
  const panels = useContainer(SidePanelService);
  const modals = useContainer(ModalService);
  const permission = useWatchPermission();
  const [isWanted, setIsWanted] = useMemberSetting(MemberSettingKey.ShowWorkoutKitCTA);
  const trackSetup = useTrackedAction('AppleWorkoutsSetupCTA');
  const trackDismissal = useTrackedAction('AppleWorkoutsDismissCTA');
  // A null permission shows neither control, so no invitation flashes up before the state is
  // known. A refusal still invites, since only Authorized hides it. The return stands after the
  // hooks because React needs them called in the same order on each render.
  if (!isWanted || permission === null || permission === WorkoutKitAuthState.Authorized) return null;

  // Opens the setup panel first and then closes the modal, in case the details are shown in one.
  const setUp = () => {
    trackSetup();
    panels.openPrimary(AppleSyncSetupOverview, {});
    modals.close();
  };
  const dismiss = () => {
    trackDismissal();
    // The setting drives the check above, so storing false is what hides the invitation; there is
    // no separate local flag. The result is not awaited.
    void setIsWanted(false);
  };
  return (
    <View style={styles.invitation}>
      <View style={styles.texts}>
        <View style={styles.row}>
          <WatchIcon size={16} color="white" />
          <Heading level="7" text={tStr('Connect to Apple Watch')} />
        </View>
        <BodyText level="small" text={tStr('Send Velantor Outside Workouts to your Apple Watch.')} />
      </View>
      <View>
        <Button stretch size="small" type="primary" text={tStr('Set Up')} onPress={setUp} />
        <Button size="small" type="basic" text={tStr('Dismiss')} textStyle={styles.link} onPress={dismiss} />
      </View>
    </View>
  );
}

export function PushToAppleWatchButton({ workoutId }: { readonly workoutId: number }) {
  useSubscribeToLanguageChanges();
  const watch = useContainer(AppleWorkoutService);
  const modals = useContainer(ModalService);
  const track = useTrackedAction('AppleWorkoutsPushAdHoc');
  // Moves from ready to pushing, then to pushed on success or back to ready on failure. Nothing
  // leads out of pushed, so the confirmation stays while the component is mounted.
  const [status, setStatus] = useState<'ready' | 'pushing' | 'pushed'>('ready');
  // The hook is called inside the condition, but unconditionally on each render, and it is the
  // last one, so the early return skips no hook.
  if (useWatchPermission() !== WorkoutKitAuthState.Authorized) return null;

  // Handles its own failures, which lets the button drop the promise. Workout 7 is tracked as {
  // workoutId: 7, success: false } after a failed push and with true after a good one.
  const push = async () => {
    setStatus('pushing');
    try {
      await watch.pushWorkout(workoutId);
      track({ workoutId, success: true });
      // Set only after the push has resolved, so the confirmation never shows for a workout still
      // on its way.
      setStatus('pushed');
    } catch (failure) {
      logFailure('The workout was not sent to the watch', failure);
      track({ workoutId, success: false });
      // Set before the notice opens, so the button behind it is ready for another try.
      setStatus('ready');
      const message = tStr("There's been an error pushing to your Apple Watch.");
      showNotice(modals, { title: tStr('Error'), message, primaryLabel: tStr('OK') });
    }
  };
  // The button is replaced by the confirmation, so a workout that went through cannot be pushed
  // again from here. While pushing, the button remains in place and shows that it is busy.
  return status === 'pushed' ? (
    <AnimateOpacity style={styles.row}>
      <WatchCheckmarkIcon size={16} color="green1" />
      <BodyText role="status" level="micro" weight="semibold" color="green1" text={tStr('Pushed to Apple Watch')} />
    </AnimateOpacity>
  ) : (
    <FooterActivityButton
      type="primary"
      text={tStr('Push to Apple Watch')}
      isBusy={status === 'pushing'}
      onPress={() => void push()}
    />
  );
}

/**
 * The invitation's texts take the width its buttons leave. The row style serves both the
 * invitation's title and the confirmation, which keeps icon and text aligned alike.
 */
const styles = StyleSheet.create({
  invitation: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    marginHorizontal: 24,
    marginBottom: 24,
    padding: 16,
    borderRadius: 2,
    backgroundColor: colors.grey4,
  },
  texts: { flex: 1, gap: 4 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  link: { textDecorationLine: 'underline' },
});
