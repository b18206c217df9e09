import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Button from '../buttons/Button';
import { UIStore } from '../screen-info/UIStore';
import { CloseControl, ModalTitle } from './BasicModal';

export interface ScrollModalProps {
  readonly title: string;
  readonly primaryLabel: string;
  readonly onPrimary: () => void;
  /** The close control shows only while nothing scrolls under it. */
  readonly onClose?: () => void;
  readonly children: ReactNode;
}

/** A modal whose content scrolls when it is too tall, while its button stays in view. */
export const ScrollModal = observer(function ScrollModal(props: ScrollModalProps) {
  const { title, primaryLabel, onPrimary, onClose, children } = props;
  const { isTablet, dimensions } = useContainer(UIStore).screenInfo;
  const [room, setRoom] = useState(Infinity);
  const [contentHeight, setContentHeight] = useState(0);
  const scrolls = contentHeight > room + 1;
  return (
    <View style={{ maxHeight: dimensions.height - (isTablet ? 200 : 120) }}>
      <ScrollView
        tabIndex={scrolls ? 0 : -1}
        contentContainerStyle={styles.content}
        onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
        onContentSizeChange={(_, height) => setContentHeight(height)}
      >
        <ModalTitle text={title} />
        {children}
      </ScrollView>
      <View style={[styles.footer, scrolls && styles.raised]}>
        <Button stretch type="primary" text={primaryLabel} onPress={onPrimary} />
      </View>
      {onClose && !scrolls && <CloseControl hasText={false} onPress={onClose} />}
    </View>
  );
});

const styles = StyleSheet.create({
  content: { paddingTop: 40, paddingHorizontal: 24, paddingBottom: 12 },
  footer: { paddingHorizontal: 24, paddingTop: 12, paddingBottom: 24 },
  raised: { boxShadow: '0 -4px 12px rgba(0, 0, 0, 0.5)' },
});
