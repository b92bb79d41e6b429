/*
 * Shows a member either a sentence about where they stand with a trainer or a form with a code, a
 * choice of scopes and a consent box. The connection object holds what is known of the member's
 * role, the consent text and any pending request, and the component re-renders as that state
 * changes. What the member types lives apart from it, in a kept form. standingOf reads the state
 * first, and the form is drawn only when it returns null. A successful connect drops the kept form
 * and then tells the parent.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Checkbox } from '@/ui/Checkbox';
import { AccessOptions } from '../access/AccessOptions';
import { type ConnectionState, createConnection } from './createConnection';
import { FormFooter } from './FormFooter';

interface DirectoryConnectProps {
  owner: string;
  trainerId: string;
  /** From the trainer's reply. */
  initialCode?: string;
  onSaved?: () => void;
}

/** Where a member becomes the ward of one trainer. Give it a key made of the trainer. */
export function DirectoryConnect({ owner, trainerId, initialCode = '', onSaved }: DirectoryConnectProps) {
  // Made once per mount from the first owner and trainerId. Later values of these props would not
  // reach it, so another trainer needs a fresh mount.
  const [connection] = useState(() => createConnection(owner, trainerId));
  const state = useSyncExternalStore(connection.subscribe, connection.get);
  // Loading starts on mount, and close is handed to React as the cleanup. It is passed as a bare
  // function, so it has to work without a receiver, as do subscribe, get and load.
  useEffect(() => {
    connection.load();
    return connection.close;
  }, [connection]);

  // Held outside the kept form, so a remounted form has to be accepted again.
  const [isAccepted, setAccepted] = useState(false);
  const { form, change, forget } = useKeptForm(
    { owner, object: `connection ${trainerId}`, revision: initialCode },
    { code: initialCode, scopes: [] as string[] },
  );
  const { role, consent, pending, busy, message } = state;
  // A pending request shows the code it was made with, not what the kept form holds now; a request
  // without a code shows an empty field.
  const code = pending ? (pending.code ?? '') : form.code;
  const isLocked = busy || pending !== null;
  // The consent must have arrived in both cases. A pending request can then be checked at once,
  // while a new one also needs the box ticked and a code that isn't blank: three spaces trim to
  // nothing and keep the button off.
  const mayConnect = !!consent && (pending !== null || (isAccepted && !!code.trim()));

  async function connect() {
    if (!(await connection.connect({ ...form, isAccepted }))) return;
    forget();
    onSaved?.();
  }

  // The early return has to stay below the hooks, since React needs them to run in the same order
  // on every render.
  const standing = standingOf(state, owner, trainerId);
  if (standing) {
    return (
      <Card>
        <AppText tone="soft" aria-live="polite">
          {standing}
        </AppText>
        {!role && !!message && <EditorAction label="Повторить" onPress={connection.load} />}
      </Card>
    );
  }

  return (
    <Card title="Подключиться к тренеру">
      <EditorInput
        label="Код тренера"
        autoCapitalize="characters"
        autoCorrect={false}
        value={code}
        maxLength={64}
        disabled={isLocked}
        onChange={(text) => change({ code: text })}
      />
      <AppText variant="bodyStrong" role="heading" aria-level={3}>
        Что разрешить тренеру?
      </AppText>
      <AccessOptions
        selected={pending ? (pending.connect_access?.scopes ?? []) : form.scopes}
        disabled={isLocked}
        onChange={(scopes) => change({ scopes })}
      />
      {[consent?.document_text, role?.consent_text].map((text, at) => (
        <AppText key={at} selectable variant="small" tone="muted">
          {text}
        </AppText>
      ))}
      <Checkbox
        label="Принимаю условия подключения и выбранного доступа"
        checked={isAccepted || pending !== null}
        disabled={isLocked}
        onChange={setAccepted}
      />
      <FormFooter message={message}>
        {!!message && !pending && (
          <EditorAction label="Обновить подключение" disabled={busy} onPress={connection.load} />
        )}
        <EditorAction
          variant="primary"
          label={pending ? 'Проверить подключение' : 'Подключиться к тренеру'}
          busy={busy}
          disabled={!mayConnect}
          onPress={() => void connect()}
        />
      </FormFooter>
    </Card>
  );
}

/**
 * Starts with a space because it is appended straight after a full sentence.
 */
const SEE_WORKSPACE = ' Управлять разрешениями можно в тренерской.';

/** Why there is nothing to fill in; null when there is. */
function standingOf(
  { role, pending, message, isConnected }: ConnectionState,
  owner: string,
  trainerId: string,
): string | null {
  // The order of these checks matters. A finished connection wins over whatever the role says, and
  // the lines below the next one can rely on a role being there.
  if (isConnected) return 'Вы подключены к тренеру. Выбранные разрешения сохранены.';
  if (!role) return message || 'Проверяем подключение…';
  if (role.user_id !== owner) return 'Аккаунт изменился. Откройте раздел заново.';
  // Stands before the trainer_id check, so that an unsettled request keeps its form and check
  // button even if the role already names a trainer.
  if (pending) return null;
  if (role.trainer_id) {
    const isThisOne = role.trainer_id === trainerId;
    return (
      (isThisOne ? 'Вы уже подключены к этому тренеру.' : 'У вас уже есть другой тренер.') + SEE_WORKSPACE
    );
  }
  // Only 'none' and 'closed' open the form; any other status counts as taking part as a trainer.
  return role.trainer_status === 'none' || role.trainer_status === 'closed'
    ? null
    : 'Вы участвуете как тренер. Управлять участием можно в тренерской.';
}
