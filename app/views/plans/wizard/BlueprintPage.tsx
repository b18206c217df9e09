/*
 * Gives the wizard's steps a common frame: a heading, the step's content, and a footer with Back
 * and the step's own buttons. The page and its footer buttons are observers that read the busy
 * state from the blueprint in the context, so a step need not pass it on, and both throw outside
 * of the wizard. Sizes follow `isTablet`.
 */
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { Loading } from '@app/components/feedback/Loading';
import { ConfigurableScrollView } from '@app/components/forms/ConfigurableScrollView';
import { dismissesKeyboardByDrag } from '@app/components/forms/KeyboardDismissArea';
import { MaxWidthLayout } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { givesWayToKeyboard, LAYOUT_SPACING } from '@app/components/theme/layoutConstants';
import { safeArea } from '@app/components/theme/safeArea';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBlueprint } from './BlueprintContext';

export interface BlueprintPageProps {
  readonly title?: string;
  /**
   * Shown only together with a title.
   */
  readonly description?: string;
  /** The step's own `BlueprintFooterButton`s. */
  readonly buttons?: ReactNode;
  /** A request of the step's own is under way. */
  readonly isLoading?: boolean;
  readonly children: ReactNode;
}

/** One step of the wizard: a scrolling page above a footer. Nothing on the page can be changed during a request. */
export const BlueprintPage = observer(function BlueprintPage(props: BlueprintPageProps) {
  const { title, description, buttons, isLoading, children } = props;
  const blueprint = useBlueprint();
  // `BlueprintFooterButton` does not see `isLoading`, so a step that wants its buttons off during
  // its own request passes `isDisabled` to them.
  const isBusy = blueprint.isBusy || isLoading;
  // The footer lies outside the inert view, so Back still works during a request and is blocked
  // only while the blueprint is saving.
  return (
    <View testID="blueprintPage" style={styles.fill}>
      <View style={styles.fill} inert={isBusy}>
        <ConfigurableScrollView {...dismissesKeyboardByDrag} contentContainerStyle={styles.page}>
          <MaxWidthLayout>
            <View style={styles.sections}>
              {title !== undefined && (
                <View style={styles.introduction}>
                  <BlueprintTitle text={title} />
                  {description !== undefined && <BodyText level={isTablet ? 'large' : 'small'} text={description} />}
                </View>
              )}
              {children}
            </View>
          </MaxWidthLayout>
        </ConfigurableScrollView>
        {isBusy && <Loading isTranslucent />}
      </View>
      <View style={[styles.footer, safeArea('Right', 'Bottom', 'Left')]}>
        <View style={styles.buttons}>
          <Button size="small" text={tStr('Back')} isDisabled={blueprint.isSaving} onPress={() => blueprint.goBack()} />
          <View style={styles.fill} />
          {buttons}
        </View>
      </View>
    </View>
  );
});

export function BlueprintTitle({ text }: { readonly text: string }) {
  return <Heading level={isTablet ? '4' : '6'} text={text} />;
}

/**
 * `isDisabled` is taken out of the rest and joined with the busy state, so a step can add a reason
 * to disable the button but cannot enable it while the blueprint is busy. Size and type come
 * before the spread and can be overridden.
 */
export const BlueprintFooterButton = observer(function BlueprintFooterButton({ isDisabled, ...rest }: ButtonProps) {
  const { isBusy } = useBlueprint();
  return <Button size="small" type="primary" {...rest} isDisabled={isDisabled || isBusy} />;
});

/** Keeps a field from spanning a tablet. */
export function BlueprintField({ children }: { readonly children: ReactNode }) {
  // Off a tablet the style is false, which React Native ignores, so the field has no limit to its
  // width.
  return <View style={isTablet && styles.field}>{children}</View>;
}

/**
 * `fill` is also the spacer in the footer: it takes the free width and so pushes the step's
 * buttons away from Back.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: { padding: LAYOUT_SPACING },
  sections: { gap: 24 },
  introduction: { gap: 8, maxWidth: 600 },
  field: { maxWidth: 360 },
  footer: { ...givesWayToKeyboard, borderTopWidth: 1, borderTopColor: colors.grey4, backgroundColor: colors.grey2 },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: isTablet ? 16 : 12,
    paddingVertical: 12,
    paddingHorizontal: isTablet ? LAYOUT_SPACING : 16,
  },
});
