/*
 * Draws the login screen and connects it to one `LoginViewModel`, which holds what is typed and
 * the state of each attempt. Every keystroke goes to the view model and comes back as the value of
 * the field, and both the button and the keyboard start the same `login`. Its outcome returns as
 * `errorMessage` above the form and as a mark on the fields. The links below the form take their
 * addresses from `UrlService` and share no state with it.
 */
import { WEBSITE_NAME } from '@app/api/configuration';
import { UrlService } from '@app/api/UrlService';
import background from '@app/assets/login-background.svg';
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import Button from '@app/components/buttons/Button';
import Spinner from '@app/components/feedback/Spinner';
import { InvalidField } from '@app/components/inputs/TextField';
import { Logo } from '@app/components/logo/Logo';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { PasswordInput } from '@app/widgets/credentials/PasswordInput';
import { UsernameInput } from '@app/widgets/credentials/UsernameInput';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ImageBackground, ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { LoginError } from './LoginError';
import { LoginViewModel } from './LoginViewModel';
import { TriplePressable } from './TriplePressable';
import { useClosedLayers } from './useClosedLayers';
import { WebLink } from './WebLink';

/** The screen fades in slowly, but accepts keys and stored passwords at once. */
const LoginView = observer(function LoginView() {
  useSendScreenMainViewEvent('login');
  useClosedLayers();
  const { viewModel } = useViewModel(LoginViewModel);
  const { displayableVersion } = useContainer(SystemInfoProvider);
  // The fades follow one another: the logo runs from 600 to 1200 ms, the form from 1200 to 1800
  // ms, and the sign-up link starts at 1800 ms, so a changed duration calls for changed delays.
  // `LoginError` stands outside them and is not held back. With `handled`, a tap on a button works
  // at once while the keyboard is open instead of just closing it. The shade comes first in the
  // column so that the form and links are drawn over it.
  return (
    <ImageBackground source={{ uri: background }} resizeMode="cover" style={styles.screen}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <AnimateOpacity delay={600} duration={600} style={styles.logo}>
          <TriplePressable
            label={tStr('Press three times to share logs with support')}
            onTriplePress={() => void viewModel.shareLogsWithSupport(false)}
          >
            <Logo type="icon" size={isTablet ? 120 : 80} />
          </TriplePressable>
        </AnimateOpacity>
        <View role="main" style={styles.column}>
          {!isTablet && <View style={styles.shade} />}
          <LoginError text={viewModel.errorMessage} />
          <AnimateOpacity delay={1200} duration={600}>
            <Credentials viewModel={viewModel} />
            <ForgottenLinks />
          </AnimateOpacity>
          <AnimateOpacity delay={1800} testID="animatedSignupView">
            <SignUpLink />
          </AnimateOpacity>
          <BodyText
            level="micro"
            color="grey7"
            text={`${tStr('Version')} ${displayableVersion}`}
            style={styles.version}
          />
        </View>
      </ScrollView>
    </ImageBackground>
  );
});
export default LoginView;

/**
 * An observer of its own, so that a keystroke redraws the form without the logo and the links
 * around it.
 */
const Credentials = observer(function Credentials({ viewModel }: { readonly viewModel: LoginViewModel }) {
  // Lets the submit key of the username field move the focus on to the password, whose own submit
  // key logs in.
  const password = useRef<TextInput>(null);
  // `login` can be taken off the view model like this because `autoBind` ties it to its instance;
  // the same holds for the two update methods passed as handlers.
  const { canLogIn, isLoggingIn, login } = viewModel;
  // One `InvalidField` encloses both inputs, since a 401 does not tell which of the two is wrong.
  // The submit key reaches `login` even while the button is disabled, and `login` then returns
  // without doing anything. The test id changes with `canLogIn`, which lets a test wait for the
  // button to become usable. `sharingMessage` is tested with a ternary because `&&` would leave an
  // empty string as a direct child of a `View`, where React Native does not allow text.
  return (
    // A form, so that the browser offers to fill in and to keep what is typed.
    <View role="form" style={styles.form}>
      <InvalidField value={viewModel.areCredentialsWrong}>
        <UsernameInput
          testID="usernameInput"
          autoComplete="username"
          value={viewModel.username}
          onChangeText={viewModel.updateUsername}
          onSubmitEditing={() => password.current?.focus()}
          style={styles.field}
        />
        <PasswordInput
          ref={password}
          testID="passwordInput"
          autoComplete="current-password"
          value={viewModel.password}
          onChangeText={viewModel.updatePassword}
          onSubmitEditing={() => void login()}
          style={styles.field}
        />
      </InvalidField>
      <View style={styles.buttonBacking}>
        <Button
          type="primary"
          stretch
          text={viewModel.loginButtonText}
          isDisabled={!canLogIn}
          aria-busy={isLoggingIn}
          testID={canLogIn ? 'loginButtonEnabled' : 'loginButtonDisabled'}
          onPress={() => void login()}
        >
          {isLoggingIn && <Spinner size={18} foregroundColor="white" style={styles.spinner} />}
        </Button>
      </View>
      {viewModel.shareWithSupport && (
        <Button
          stretch
          text={tStr('Share Logs with Support')}
          style={styles.field}
          onPress={() => void viewModel.shareLogsWithSupport(true)}
        />
      )}
      {viewModel.sharingMessage ? (
        <BodyText role="status" level="small" text={viewModel.sharingMessage} style={styles.note} />
      ) : null}
    </View>
  );
});

const ForgottenLinks = observer(function ForgottenLinks() {
  const urls = useContainer(UrlService);
  // Fills the `{website}` placeholder in both hints; the name stays out of the translated
  // sentence.
  const values = { website: WEBSITE_NAME };
  // The visible line is pieced together from single words, which make little sense when read out
  // one by one. The loose words are therefore hidden from screen readers, and each link has a full
  // label such as "Forgot Username".
  return (
    <View style={styles.links}>
      <BodyText aria-hidden text={tStr('Forgot')} />
      <WebLink
        text={tStr('Username')}
        url={urls.forgotUsernameUrl()}
        label={tStr('Forgot Username')}
        hint={tStr({
          id: 'Select to find your username on {website}. This link exits the application.',
          values,
        })}
        testID="forgotUsernameLink"
      />
      <BodyText aria-hidden text={tStr('or')} />
      <WebLink
        text={tStr('Password')}
        url={urls.resetPasswordUrl()}
        label={tStr('Forgot Password')}
        hint={tStr({
          id: 'Select to reset your password on {website}. This link exits the application.',
          values,
        })}
        testID="forgotPasswordLink"
      />
    </View>
  );
});

const SignUpLink = observer(function SignUpLink() {
  const urls = useContainer(UrlService);
  // Here the leading text is a whole question, so it stays readable for screen readers.
  return (
    <View style={styles.links}>
      <BodyText text={tStr('Not a member yet?')} />
      <WebLink text={tStr('Sign Up Now')} url={urls.signupUrl()} label={tStr('Sign Up Now')} />
    </View>
  );
});

/**
 * Built once when the module loads, so `isTablet` has to be settled by then. The suffixes `f0` and
 * `d9` add an alpha channel to the colour, about 94% and 85% opaque, and work only while
 * `colors.grey1` is a six-digit hex value. The shade reaches 400 beyond the column on both sides,
 * because the column is narrower than the picture behind it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.grey1 },
  content: {
    flexGrow: 1,
    justifyContent: 'center',
    alignItems: 'center',
    paddingVertical: 24,
    paddingHorizontal: isTablet ? 0 : 24,
  },
  logo: { width: '100%', alignItems: 'center', marginBottom: 40 },
  column: { width: '100%', maxWidth: isTablet ? 320 : 480 },
  // On a phone the picture's road would otherwise run through the links.
  shade: {
    position: 'absolute',
    left: -400,
    right: -400,
    bottom: -90,
    height: 310,
    backgroundImage: `linear-gradient(transparent, ${colors.grey1}f0 35%, ${colors.grey1}f0 70%, transparent)`,
  },
  // A disabled button is translucent.
  buttonBacking: { backgroundColor: colors.grey1, borderRadius: 2 },
  form: { gap: 16 },
  // Legible whatever lies behind.
  field: { backgroundColor: `${colors.grey1}d9` },
  note: { padding: 12, textAlign: 'center', borderRadius: 2, backgroundColor: colors.grey4 },
  spinner: { marginRight: 8 },
  links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', alignItems: 'center', marginTop: 8 },
  version: { textAlign: 'center', marginTop: 16 },
});
