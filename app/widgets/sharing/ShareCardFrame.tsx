import { LayerTitleId } from '@app/components/layers/LayerTitle';
import { Logo } from '@app/components/logo/Logo';
import { ContainerWithConfetti } from '@app/components/motion/Confetti';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** A card has one size on every device, so that a picture from a desk looks like one from a phone. */
const CARD = { width: 384, height: (384 * 27) / 16 };

export const sharedContentWidth = (): number => CARD.width;
export const sharedContentHeight = (): number => 0.85 * CARD.height;

/** The portrait card in which a celebration is shared. Its title names the picture, not the layer around it. */
export function ShareCardFrame(props: { readonly applyGradient?: boolean; readonly children?: ReactNode }) {
  const { applyGradient = true, children } = props;
  return (
    <View style={[CARD, applyGradient && styles.gradient]}>
      <View style={{ height: sharedContentHeight() }}>
        <ContainerWithConfetti runConfetti isStill>
          <LayerTitleId value={undefined}>{children}</LayerTitleId>
        </ContainerWithConfetti>
      </View>
      <Signature />
    </View>
  );
}

/** The wordmark and the slogan, in the room that is left at the foot of a shared picture. */
export const Signature = observer(function Signature() {
  return (
    <View style={styles.signature}>
      <Logo type="wordmark" size={132} />
      <BodyText
        text={tStr('Every hour counts.')}
        level="micro"
        color="grey9"
        allowFontScaling={false}
        style={styles.slogan}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  gradient: { backgroundImage: `linear-gradient(${colors.grey1}, ${colors.black})` },
  signature: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 2 },
  slogan: { alignSelf: 'stretch', textAlign: 'center', fontStyle: 'italic' },
});
