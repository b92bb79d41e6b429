/*
 * Connects the email access store to the fields that show it: state flows down as props, and input
 * goes back through the store's own handlers.
 */
import { useSyncExternalStore } from 'react';
import type { EmailAccess } from '../state/createEmailAccess';
import { type AccountProps, ProfileEmailFields } from './ProfileEmailFields';

/** Listens by itself, so that typing an address or a code redraws nothing else. */
export function AccountPanel({ access, ...account }: AccountProps & { access: EmailAccess }) {
  // `get` must return the same object until something changes, or React would keep rendering.
  const state = useSyncExternalStore(access.subscribe, access.get);
  return (
    <ProfileEmailFields
      {...account}
      {...state}
      onInput={access.editInput}
      onPendingEmail={access.editPendingEmail}
      onCode={access.editCode}
      onRequest={access.handleEmailRequestCode}
      onConfirm={access.handleEmailConfirmCode}
      onLogout={access.handleEmailLogout}
      onChangeEmail={access.beginChange}
    />
  );
}
