/*
 * Lays out the account screen: a header with name and picture, then sections that share one view
 * model. The sections get that view model as a prop and edit through it, while the header only
 * needs the member. The screen also takes over Back while it is focused, so that a changed FTP is
 * not dropped without a question.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { Divider } from '@app/components/feedback/Divider';
import { Icon } from '@app/components/icons/Icon';
import { LAYOUT_MAX_WIDTH } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { Member } from '@app/domain/member/Member';
import { ACCOUNT } from '@app/navigation/BackHandlerService';
import { useBackWhileFocused } from '@app/navigation/backHooks';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useCanUseWorkoutKit } from '@app/widgets/watch/watchHooks';
import { isTablet } from '@platform/device/startFlags';
import { isTyping } from '@platform/keyboard/keyboard';
import { observer } from 'mobx-react-lite';
import { Image, Keyboard, ScrollView, StyleSheet, View } from 'react-native';
import { OnlineSection } from './accountLayout';
import { AccountViewModel } from './AccountViewModel';
import { ActivitySyncCard } from './ActivitySyncCard';
import { AppleSyncButton } from './AppleSyncButton';
import { FitnessFields } from './FitnessFields';
import { IdentitySections } from './IdentitySections';
import { CycleTracking, PersonalInfo, Preferences } from './PersonalSections';

/**
 * The side of the square picture. The icon in it takes half, which is 34 on a tablet and 26 on a
 * phone.
 */
const AVATAR = isTablet ? 68 : 52;

/** The member's profile. Each field saves by itself. */
export const AccountView = observer(function AccountView() {
  const { viewModel } = useViewModel(AccountViewModel);
  const navigation = useContainer(NavigationService);
  const canUseWorkoutKit = useCanUseWorkoutKit();
  useSendScreenMainViewEvent('account');
  // With a stored FTP of 250 and 260 typed, the first Back only closes the keyboard. Once the
  // rider is no longer typing, Back leaves the screen, even if the 260 was never confirmed.
  // Without a screen to go back to, it opens the career route.
  useBackWhileFocused(ACCOUNT, () => {
    // The rider is asked about a new FTP on leaving its field.
    if (viewModel.hasUnconfirmedFtp && isTyping()) return Keyboard.dismiss();
    // This screen may have been opened above a ride, to which Back must return.
    return navigation.canGoBack ? navigation.goBack() : navigation.navigateToRootRoute(ROUTES.CAREER);
  });
  // With "handled", a tap on a button works at once while the keyboard is open, instead of being
  // spent on closing it.
  return (
    <ScrollView testID="accountScrollView" keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
      <NameHeader member={viewModel.member} />
      <FitnessFields viewModel={viewModel} />
      <Divider />
      <IdentitySections viewModel={viewModel} />
      <PersonalInfo viewModel={viewModel} />
      <CycleTracking viewModel={viewModel} />
      <Preferences viewModel={viewModel} />
      <OnlineSection viewModel={viewModel} title={tStr('Data Syncing')}>
        <ActivitySyncCard />
        {canUseWorkoutKit && <AppleSyncButton />}
      </OnlineSection>
    </ScrollView>
  );
});

/**
 * An observer of its own, so a change of the name or the picture is tracked where it is read.
 */
const NameHeader = observer(function NameHeader({ member }: { readonly member: Member }) {
  const { firstName, lastName, username, avatarUrl } = member;
  // A missing part joins as nothing and trim removes the space that it leaves: null and "Robin"
  // give "Robin". With both missing the name is empty and the heading is left out.
  const name = [firstName, lastName].join(' ').trim();
  // The picture is laid over the icon, which therefore shows when there is no picture. Screen
  // readers skip both, as the texts already name the member.
  return (
    <View style={styles.header}>
      <View style={styles.names}>
        {name ? (
          <Heading level={isTablet ? '3' : '5'} text={name} accessibilityLabel={`${tStr('full name')}: ${name}`} />
        ) : null}
        <BodyText color="grey9" text={username} accessibilityLabel={`${tStr('user name')}: ${username}`} />
      </View>
      <View aria-hidden style={styles.avatar}>
        <Icon name="user" size={AVATAR / 2} color="grey9" />
        {avatarUrl ? <Image source={{ uri: avatarUrl }} style={StyleSheet.absoluteFill} /> : null}
      </View>
    </View>
  );
});

/**
 * The names take the width that the picture leaves. The picture's box hides its overflow, so the
 * image is cut to the rounded corners.
 */
const styles = StyleSheet.create({
  content: {
    width: '100%',
    maxWidth: LAYOUT_MAX_WIDTH,
    alignSelf: 'center',
    padding: isTablet ? 32 : 16,
    paddingBottom: 48,
    gap: 28,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  names: { flex: 1, gap: 4 },
  avatar: {
    width: AVATAR,
    height: AVATAR,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 2,
    backgroundColor: colors.grey4,
  },
});
