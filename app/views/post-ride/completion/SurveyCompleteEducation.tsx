/*
 * Confirms that the workout is complete and, for an administrator who was given advice, adds its
 * text and a link to read more.
 */
import LinkText from '@app/components/buttons/LinkText';
import { setAccessibilityFocus } from '@app/components/feedback/setAccessibilityFocus';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { PageButton, SurveyPage } from '../SurveyPage';
import type { Advice } from './surveyResults';

interface SurveyCompleteEducationProps {
  /**
   * Runs when the footer button is pressed; the screen holds no state of its own and leaves
   * closing to its owner.
   */
  readonly closeClick: () => void;
  /** Only administrators see it. */
  readonly advice?: Advice;
}

export const SurveyCompleteEducation = observer(function SurveyCompleteEducation(props: SurveyCompleteEducationProps) {
  const { closeClick, advice } = props;
  // Read inside an observer, so the advice can appear or go if the observed roles change while the
  // screen is open.
  const { isAdmin } = useContainer(MemberService).roles;
  // The ref is an imported function whose identity stays the same between renders, so React calls
  // it when the message mounts and not on every update. An inline arrow function here would be
  // called again on each render. The advice needs both conditions: an administrator without advice
  // sees the plain message too.
  return (
    <SurveyPage footer={<PageButton type="primary" text={tStr('Close')} onPress={closeClick} />}>
      <View ref={setAccessibilityFocus} style={styles.message}>
        <Icon name="checkmark-thick" color="green1" size={isTablet ? 48 : 44} />
        <Heading level="4" text={tStr('Workout Complete!')} />
        {advice && isAdmin && (
          <>
            <BodyText level="large" color="grey9" text={advice.description} style={styles.centred} />
            <LinkText url={advice.url}>
              <View style={styles.link}>
                <BodyText weight="semibold" text={advice.linkText} />
                <Icon name="web-link" size={16} />
              </View>
            </LinkText>
          </>
        )}
      </View>
    </SurveyPage>
  );
});

const styles = StyleSheet.create({
  message: { alignItems: 'center', gap: 16 },
  centred: { textAlign: 'center' },
  link: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
