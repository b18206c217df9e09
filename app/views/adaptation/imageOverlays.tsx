/*
 * Two overlays that lie over a workout's image and say what the adaptation means for it. Each
 * fills its parent completely, so the parent sets the size and has to be the positioned box around
 * the image.
 */
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

export function AdaptationPendingImageOverlay() {
  useSubscribeToLanguageChanges();
  return (
    <View style={[styles.overlay, styles.pending]}>
      <Icon name="move" size={20} color="red2" />
      <BodyText text={tStr('Adaptation Pending')} level="small" weight="semibold" color="grey15" />
    </View>
  );
}

export function KeepDeleteImageOverlay() {
  return (
    <View style={[styles.overlay, styles.removed]}>
      <Icon name="information" size={14} color="grey15" />
      <BodyText text="Remove" level="micro" weight="bold" color="grey15" />
    </View>
  );
}

/**
 * The backgrounds are almost opaque, so the image stays faintly visible: at 0.92, 8 percent of it
 * shows through.
 */
const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  pending: { backgroundColor: 'rgba(29, 29, 29, 0.92)' },
  removed: { backgroundColor: 'rgba(0, 0, 0, 0.9)' },
});
