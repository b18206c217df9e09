import { ErrorWrapper } from '@app/components/forms/ErrorWrapper';
import { Heading } from '@app/components/text/Heading';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { isTyping } from '@platform/keyboard/keyboard';
import { observer } from 'mobx-react-lite';
import { Children, type ReactElement, type ReactNode } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import type { AccountField, AccountViewModel } from './AccountViewModel';

export interface AccountProps {
  readonly viewModel: AccountViewModel;
}

/** Two columns on a tablet, where a lone field keeps half the width. One column on a phone. */
export function FieldRow({ children }: { readonly children: ReactNode }) {
  if (!isTablet) return <View style={styles.column}>{children}</View>;
  const [left, right] = Children.toArray(children);
  return (
    <View style={styles.row}>
      <View style={styles.cell}>{left}</View>
      <View style={styles.cell}>{right}</View>
    </View>
  );
}

/**
 * Shows a field's error, and that it has just been saved. The first Escape takes back what was typed, and the next one
 * leaves the screen.
 */
export const SavingField = observer(function SavingField(
  props: AccountProps & { readonly field: AccountField; readonly children: ReactElement },
) {
  const { viewModel, field, children } = props;
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !isTyping() || !viewModel.takeBack(field)) return;
    event.preventDefault();
    Keyboard.dismiss();
  };
  return (
    <View onKeyDown={onKeyDown}>
      <ErrorWrapper
        viewModel={viewModel.form}
        field={field}
        isSaving={viewModel.isSaved(field)}
        hasMarkAbove={field === 'dateOfBirth'}
      >
        {children}
      </ErrorWrapper>
    </View>
  );
});

/** Without a connection the section is dimmed, and a press on it says why. */
export const OnlineSection = observer(function OnlineSection(
  props: AccountProps & { readonly title: string; readonly help?: ReactNode; readonly children: ReactNode },
) {
  const { viewModel, title, help, children } = props;
  const { isOnline } = viewModel;
  return (
    <View>
      <View inert={!isOnline} style={[styles.column, !isOnline && styles.dimmed]}>
        <View style={styles.heading}>
          <Heading level="7" text={title} />
          <View>{help}</View>
        </View>
        {children}
      </View>
      {!isOnline && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${title}: ${tStr('Internet Connection Required')}`}
          onPress={() => viewModel.openOfflineModal()}
          style={StyleSheet.absoluteFill}
        />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  column: { gap: 16 },
  row: { flexDirection: 'row', gap: 16 },
  cell: { flex: 1 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  dimmed: { opacity: 0.4 },
});
