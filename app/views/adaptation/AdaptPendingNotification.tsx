/*
 * Floats a notice over the screen about the check for plan adaptations: a spinner while it runs, a
 * short confirmation when nothing has to change, or a card that opens the preview. The parent owns
 * the status and the preview action and passes both in as props. The one thing kept here is a
 * member setting that decides whether an explaining guide appears above the card. Closing the
 * guide and opening the preview both switch that setting off.
 */
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import Button from '@app/components/buttons/Button';
import { Card } from '@app/components/feedback/Card';
import Spinner from '@app/components/feedback/Spinner';
import { Icon } from '@app/components/icons/Icon';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { FadeInOutOpacity } from '@app/components/motion/FadeInOutOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import {
  ADAPTATION_FADE_DELAY,
  AdaptationCheckNotification,
} from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import type { AdaptPendingNotificationProps } from '@app/slots/plans';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * Short names for the three statuses that the component tells apart. For any other value, it would
 * draw an empty notice.
 */
const { Checking, AdaptationsPending, NoAdaptations } = AdaptationCheckNotification;

export const AdaptPendingNotification = observer(function AdaptPendingNotification(
  props: AdaptPendingNotificationProps,
) {
  const { status, previewAdaptations } = props;
  // The guide needs both this setting and a pending adaptation, so it does not appear during the
  // check, and the setting survives until the rider has had a chance to see it.
  const [showsGuide, setShowsGuide] = useMemberSetting(MemberSettingKey.ShowAdaptationsPendingTooltipIntro);
  const trackPreview = useTrackedAction('PreviewAdaptations');
  const closeGuide = () => void setShowsGuide(false);
  // Opening the preview also puts the guide away, so a rider who went straight to the preview does
  // not find it again afterwards. The setting is saved without waiting, and the preview opens at
  // once.
  const preview = () => {
    closeGuide();
    trackPreview();
    previewAdaptations();
  };
  // The notice starts out visible and fades out only for NoAdaptations, with ADAPTATION_FADE_DELAY
  // as its delay. The in and out conditions are exact opposites, so a later change of status
  // brings it back. On the pending card, the two texts are hidden from screen readers because the
  // card's own label already says both.
  return (
    <FadeInOutOpacity
      fadeType="fast"
      initialValue={1}
      animateConditionIn={status !== NoAdaptations}
      animateConditionOut={status === NoAdaptations}
      endDelay={ADAPTATION_FADE_DELAY}
      style={styles.notice}
    >
      {showsGuide && status === AdaptationsPending && <AdaptPendingGuide onClose={closeGuide} />}
      {status === Checking && (
        <Pill text={`${tStr('Checking Adaptations')}...`}>
          <Spinner size={16} />
        </Pill>
      )}
      {status === NoAdaptations && (
        <Pill text={tStr('No Adaptations Required')}>
          <Icon name="checkmark-filled" color="green1" allowFontScaling={false} />
        </Pill>
      )}
      {status === AdaptationsPending && (
        <AnimateOpacity style={styles.wide}>
          <Card
            accessibilityLabel={`${tStr('Adaptations Pending')}, ${tStr('Preview')}`}
            accessibilityHint={tStr('Preview pending adaptations')}
            onPress={preview}
            style={[styles.pill, styles.button]}
          >
            <Icon name="move" size={20} color="red2" allowFontScaling={false} />
            <BodyText
              {...label}
              aria-hidden
              text={`${tStr('Adaptations Pending')} `}
              color="grey15"
              style={styles.title}
            />
            <BodyText {...label} aria-hidden text={tStr('Preview')} color="red3" />
          </Card>
        </AnimateOpacity>
      )}
    </FadeInOutOpacity>
  );
});

/**
 * Used for the statuses that offer nothing to press. Touches pass through to whatever lies below,
 * and the polite live region lets a screen reader announce the text without interrupting.
 */
function Pill({ text, children }: { readonly text: string; readonly children: ReactNode }) {
  return (
    <AnimateOpacity style={styles.passive}>
      <View aria-live="polite" style={styles.pill}>
        {children}
        <BodyText {...label} text={text} color="grey15" />
      </View>
    </AnimateOpacity>
  );
}

/**
 * Explains the pending card that it sits above. It keeps no state: onClose changes the setting in
 * the parent, which then stops rendering it.
 */
function AdaptPendingGuide({ onClose }: { readonly onClose: () => void }) {
  useSubscribeToLanguageChanges();
  return (
    <View style={styles.guide}>
      <Heading level="7" text={tStr("What's This?")} color="grey1" allowFontScaling={false} />
      <BodyText
        {...paragraph}
        text={tStr(
          'Tidewise analyzes your performance and adapts your plan to your fitness, so you always get the right workout at the right time.',
        )}
      />
      <BodyText
        {...paragraph}
        text={tStr(
          'Preview your pending adaptations to accept and apply them to your plan, or decline and leave your plan unchanged. Adaptation preferences can be changed any time in your Account Settings.',
        )}
      />
      <Button
        type="basic"
        size="medium"
        isSquare
        icon="close"
        iconColor="grey1"
        accessibilityLabel={tStr('Close')}
        onPress={onClose}
        style={styles.close}
      />
      <View style={styles.pointer} />
    </View>
  );
}

/**
 * These constants stand below the components that use them. That works because they are read while
 * rendering, when the whole module has been evaluated. One line and no font scaling keep the text
 * inside the fixed heights of the pill and the card.
 */
const label = { level: 'small', weight: 'semibold', numberOfLines: 1, allowFontScaling: false } as const;
const paragraph = { level: 'small', color: 'grey4', allowFontScaling: false } as const;
const shadow = '0 2px 12px rgba(0, 0, 0, 0.7)';

/**
 * The notice spans the width of the screen less 16 on each side, and box-none lets touches beside
 * its children reach the view below. The card combines pill and button, in that order, so the
 * height of 56 replaces 40. The guide's pointer is a square of 14, turned by 45 degrees and
 * centred on the lower edge by the offsets of -7, so that half of it shows as a triangle.
 */
const styles = StyleSheet.create({
  notice: {
    position: 'absolute',
    zIndex: 2,
    left: 16,
    right: 16,
    bottom: 24,
    alignItems: 'center',
    rowGap: 16,
    pointerEvents: 'box-none',
  },
  passive: { pointerEvents: 'none' },
  wide: { width: '100%', maxWidth: isTablet ? 500 : undefined },
  pill: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    columnGap: 8,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderColor: colors.grey6,
    borderRadius: 28,
    backgroundColor: colors.grey5,
    boxShadow: shadow,
  },
  button: { height: 56, paddingHorizontal: 20 },
  title: { flex: 1 },
  guide: {
    width: isTablet ? 360 : '100%',
    padding: 16,
    rowGap: 12,
    borderRadius: 4,
    backgroundColor: colors.white,
    boxShadow: shadow,
  },
  close: { position: 'absolute', top: 2, right: 2 },
  pointer: {
    position: 'absolute',
    bottom: -7,
    left: '50%',
    width: 14,
    height: 14,
    marginLeft: -7,
    backgroundColor: colors.white,
    transform: [{ rotate: '45deg' }],
  },
});
