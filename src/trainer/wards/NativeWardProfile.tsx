/*
 * Shows a ward's name as a heading that unfolds their phone, profile and alias form, with the end
 * of coaching always within reach beside it. The form shows a command that is still waiting ahead
 * of the trainer's entries, and locks while there is one. After a successful save the entries are
 * forgotten and `onSaved` has the day card read again; its new alias revision changes the
 * element's key, and the profile starts over from the saved values.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WardProfileProjection } from '@/coaching/clients/createDataClient';
import { profileRows } from '@/coaching/clients/profileRows';
import type { WardDayDetail } from '@/coaching/clients/records/wardDay';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { useQueuedCommand } from '@/coaching/commands/useQueuedCommand';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Chips } from '@/ui/Chips';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { aliasCommand, aliasDelivery } from './aliasDelivery';
import { NativeWardTermination } from './NativeWardTermination';
import { wardIcons } from './wardIcons';

interface NativeWardProfileProps {
  /** The trainer. */
  owner: string;
  /** Give the element a key made of the ward and the alias's revision. */
  detail: WardDayDetail;
  /** Null when the ward doesn't show it. */
  profile: WardProfileProjection | null;
  /** The relationship's, should the day card name none. */
  revision: number;
  title?: string;
  /** The alias has been saved, or may have changed elsewhere: the day card is to be read again. */
  onSaved: () => void;
  /** The coaching has ended. */
  onRemoved: () => void;
}

/** Who the ward is, and the trainer's private name and sign for them. */
export function NativeWardProfile({
  owner,
  detail,
  profile,
  revision,
  title = 'Подопечный',
  onSaved,
  onRemoved,
}: NativeWardProfileProps) {
  // Starts closed, and closes again after a save, since the new revision mounts the profile anew.
  const [isOpen, setOpen] = useState(false);
  // The day card's relationship revision goes first, and the prop steps in for null or undefined
  // alone: a 0 from the card is used as it is.
  const { ward_id: ward, relationship_revision } = detail;
  return (
    <View style={styles.profile}>
      <View style={styles.header}>
        <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.title}>
          <AppText variant="heading">{`${title} ${isOpen ? '▾' : '▸'}`}</AppText>
        </Tappable>
        <NativeWardTermination
          key={ward}
          owner={owner}
          ward={ward}
          revision={relationship_revision ?? revision}
          onRemoved={onRemoved}
        />
      </View>
      {isOpen && (
        <Card>
          <AppText selectable>{detail.phone || 'Телефон недоступен'}</AppText>
          {profile && (
            <View>
              {profileRows(profile).map(([label, value]) => (
                <AppText key={label} variant="small" tone="soft">{`${label}: ${value}`}</AppText>
              ))}
            </View>
          )}
          <AliasForm owner={owner} detail={detail} onSaved={onSaved} />
        </Card>
      )}
    </View>
  );
}

function AliasForm({ owner, detail, onSaved }: Pick<NativeWardProfileProps, 'owner' | 'detail' | 'onSaved'>) {
  const { ward_id: ward, alias, icon, alias_revision: revision } = detail;
  // Queued per ward, so a command waiting for one ward doesn't lock the form of another.
  const { pending, ready, busy, message, submit } = useQueuedCommand(owner, aliasDelivery, ward);
  // What is typed is kept under the ward and the alias revision it was typed against, and starts
  // from the saved alias and icon.
  const entries = useKeptForm({ owner, object: `alias ${ward}`, revision }, { alias, icon });
  // A waiting command wins over the entries, so the fields show what a repeat will send.
  const form = pending ?? entries.form;
  // Locked beyond the sending itself: until the waiting command is settled, an edit would show
  // something other than what goes out.
  const isLocked = busy || pending !== null;

  async function save() {
    // Should the service refuse what had waited, it is still there.
    entries.change({ alias: form.alias, icon: form.icon });
    // A waiting command is sent again as it is; a new one is built only when none waits. Anything
    // but success stops here, with the entries still kept.
    if (!(await submit(pending ?? aliasCommand(detail, form)))) return;
    // Forgotten before the parent hears of it, so that the reading `onSaved` starts doesn't meet
    // old entries.
    entries.forget();
    onSaved();
  }

  // The main button changes its label when it would repeat a waiting command, and is disabled
  // until the queue is ready. With a message and nothing waiting, a second button calls `onSaved`
  // without a save, to fetch an alias that may have changed elsewhere.
  return (
    <>
      <EditorInput
        label="Псевдоним для моего кабинета"
        maxLength={100}
        value={form.alias}
        onChange={(text) => entries.change({ alias: text })}
        disabled={isLocked}
      />
      <View>
        <AppText variant="smallStrong" tone="soft">
          Значок подопечного
        </AppText>
        <Chips
          label="Значок подопечного"
          options={wardIcons}
          selected={form.icon}
          onPress={(chosen) => entries.change({ icon: chosen })}
          disabled={isLocked}
        />
      </View>
      {!!message && (
        <AppText variant="small" tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
      <EditorAction
        variant="primary"
        label={pending ? 'Проверить сохранение' : 'Сохранить профиль'}
        busy={busy}
        disabled={!ready}
        onPress={() => void save()}
      />
      {!!message && !pending && (
        <EditorAction variant="quiet" label="Обновить профиль" disabled={busy} onPress={onSaved} />
      )}
    </>
  );
}

/**
 * Siblings are stacked against each other, so both levels need a zIndex: the header's lifts the
 * menu over the card, the profile's lifts it over what follows the profile in its parent.
 */
const styles = StyleSheet.create({
  profile: { gap: space.sm, zIndex: 1 },
  // Over what follows, for the menu that hangs from it.
  header: { flexDirection: 'row', alignItems: 'center', zIndex: 1 },
  title: { flex: 1 },
});
