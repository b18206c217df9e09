/*
 * Lays out a panel footer with an optional edit button, a delete button and, beyond a spacer,
 * whatever further buttons the caller passes in. It only forwards presses, so asking for
 * confirmation and carrying out the deletion are left to the caller.
 */
import {
  SidePanelFooter,
  SidePanelFooterGap,
  SidePanelFooterSpacer,
} from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterIconButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import type { ReactNode } from 'react';

export interface EditDeleteFooterProps {
  /** Without it there is no edit button. */
  readonly onEdit?: () => void;
  readonly onDelete: () => void;
  /** Further buttons, at the other end. */
  readonly children?: ReactNode;
}

/**
 * The gap is tied to the edit button: without onEdit both disappear, and delete becomes the first
 * item.
 */
export function EditDeleteFooter({ onEdit, onDelete, children }: EditDeleteFooterProps) {
  useSubscribeToLanguageChanges();
  return (
    <SidePanelFooter>
      {onEdit && (
        <>
          <SidePanelFooterIconButton icon="edit" accessibilityLabel={tStr('Edit')} onPress={onEdit} />
          <SidePanelFooterGap />
        </>
      )}
      <SidePanelFooterIconButton icon="delete" accessibilityLabel={tStr('Delete')} onPress={onDelete} />
      <SidePanelFooterSpacer />
      {children}
    </SidePanelFooter>
  );
}
