/*
 * Wraps a text field and, while a screen reader is on, turns each change of its value into a
 * phrase in an invisible live region. An effect compares the new value with the one it saw last,
 * so changes made by the program are announced like typing.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import TextField, { type TextFieldProps } from '@app/components/inputs/TextField';
import { useContainer } from '@app/core/container/useContainer';
import { isIOS } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { describeEdit } from './describeEdit';

/** A text field that tells a screen reader what was typed or deleted. */
export const AccessibleInput = observer(function AccessibleInput({
  value = '',
  secureTextEntry = false,
  ...rest
}: TextFieldProps) {
  const { isScreenReaderEnabled } = useContainer(AccessibilityService);
  // Null until the first value is seen, so that text already in the field is not announced as an
  // edit.
  const before = useRef<string | null>(null);
  const [spoken, setSpoken] = useState('');

  useEffect(() => {
    if (!isScreenReaderEnabled) return;
    if (before.current !== null)
      setSpoken(describeEdit({ before: before.current, after: value, isSecure: secureTextEntry }, isIOS));
    // This must follow the comparison, or the two texts would be equal.
    before.current = value;
  }, [value, secureTextEntry, isScreenReaderEnabled]);

  return (
    <>
      <TextField {...rest} value={value} secureTextEntry={secureTextEntry} />
      {isScreenReaderEnabled && (
        <Text aria-live="polite" style={styles.spoken}>
          {spoken}
        </Text>
      )}
    </>
  );
});

/**
 * The text is invisible but still laid out, because screen readers skip what is not displayed.
 */
const styles = StyleSheet.create({
  spoken: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});
