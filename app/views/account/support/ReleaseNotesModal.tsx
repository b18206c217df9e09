/*
 * Shows the releases of the running platform in a scrolling modal, one block per release with its
 * date, version and notes. The list arrives newest first and is drawn in that order. Dates follow
 * the member's locale, while the notes appear as written.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { Divider } from '@app/components/feedback/Divider';
import { ModalService } from '@app/components/modal/ModalService';
import { ScrollModal } from '@app/components/modal/ScrollModal';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isAndroid } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import moment from 'moment';
import { StyleSheet, View } from 'react-native';
import { releaseNotes } from './releaseNotes';

export const ReleaseNotesModal = observer(function ReleaseNotesModal({ onClose }: { readonly onClose?: () => void }) {
  useSendScreenViewEvent('release_notes');
  const modals = useContainer(ModalService);
  // Serves the primary button and the modal's own closing alike, so both tell the caller.
  // `onClose` may be absent, as when `SupportPanel` opens the modal with empty props.
  const close = () => {
    onClose?.();
    modals.close();
  };
  const { withLocale } = useDateFormatter();
  // `moment.utc` keeps the day independent of the device's time zone. The version and the note's
  // text serve as React keys, so versions must be unique, and so must the notes within a release.
  // The bullet is hidden from screen readers, which would otherwise announce it before each note.
  return (
    <ScrollModal title="Release Notes" primaryLabel="Okay, Got it!" onPrimary={close} onClose={close}>
      {releaseNotes[isAndroid ? 'android' : 'iOS'].map(({ version, date, notes }) => (
        <View key={version} style={styles.release}>
          <CapsLabel text={withLocale(moment.utc(date), 'LL')} />
          <Heading level="7" text={`${tStr('Version')}: ${version}`} />
          {notes.map((note) => (
            <View key={note} style={styles.note}>
              <BodyText aria-hidden level="small" text="•" />
              <BodyText level="small" text={note} style={styles.text} />
            </View>
          ))}
          <Divider color="grey5" style={styles.divider} />
        </View>
      ))}
    </ScrollModal>
  );
});

/**
 * `flex: 1` on the text makes a long note wrap beside its bullet.
 */
const styles = StyleSheet.create({
  release: { gap: 8, marginTop: 8 },
  note: { flexDirection: 'row', gap: 8 },
  text: { flex: 1 },
  divider: { marginTop: 8 },
});
