/*
 * Draws the choice of a messenger and the field for the contact in it. It keeps no state: the
 * parent passes both values and merges the changes it is given.
 */
import { Segmented } from '@/ui/Segmented';
import { TextField } from '@/ui/TextField';
import { channelName, type ContactChannel } from './directoryRecords';

/**
 * `satisfies` checks the names against `ContactChannel` and keeps the literal types, but doesn't
 * demand that every channel be listed.
 */
const CHANNELS = ['telegram', 'whatsapp'] as const satisfies ContactChannel[];

interface ContactFieldsProps {
  channel: ContactChannel;
  contact: string;
  /** What the contact is called in each channel. */
  labels: Record<ContactChannel, string>;
  /**
   * Each call carries just the part that changed, so choosing another channel leaves the typed
   * contact as it is.
   */
  onChange: (changes: { channel?: ContactChannel; contact?: string }) => void;
  disabled?: boolean;
}

/** Where two people go on talking. */
export function ContactFields({ channel, contact, labels, onChange, disabled }: ContactFieldsProps) {
  return (
    <>
      <Segmented
        label="Где связаться"
        options={CHANNELS.map((value) => ({
          value,
          label: `${value === channel ? '✓ ' : ''}${channelName(value)}`,
        }))}
        selected={channel}
        disabled={disabled}
        onPress={(chosen) => onChange({ channel: chosen })}
      />
      <TextField
        label={labels[channel]}
        value={contact}
        maxLength={100}
        readOnly={disabled}
        autoCapitalize="none"
        autoCorrect={false}
        inputMode={channel === 'whatsapp' ? 'tel' : 'text'}
        onChangeText={(text) => onChange({ contact: text })}
      />
    </>
  );
}
