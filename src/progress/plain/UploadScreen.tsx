/*
 * Shows the upload form's text inputs, photo buttons, send button and answer. The state and the
 * sending live in the store made by `createUploadForm`; this code subscribes to it and passes on
 * edits and presses. The store belongs to one mounted form, and a new member turn replaces both.
 */
import { useState, useSyncExternalStore } from 'react';
import { Image, StyleSheet, TextInput, View } from 'react-native';
import { useScaledText } from '@/ui/textScale';
import { space, TOUCH_SIZE } from '@/ui/theme';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { createUploadForm, UPLOAD_FIELDS } from './createUploadForm';
import { FAINT_INK, INK, PlainButton, PlainPage, PlainText } from '@/ui/PlainPage';

/**
 * The first entry of each pair is the key under which the form stores that photo.
 */
const SLOTS = [
  ['front', 'Фото анфас'],
  ['side', 'Фото профиль'],
] as const;

/** A bare form for the photo analysis. It starts afresh when the phone changes hands. */
export function UploadScreen() {
  // A changed key makes React unmount the old form and mount a new one, so texts, photos and the
  // answer of the previous member do not carry over.
  return <MembersForm key={useMemberTurn()} />;
}

function MembersForm() {
  // Passed as an initialiser, not called here: one store is made per mount, and its watch on the
  // member starts at that moment.
  const [form] = useState(createUploadForm);
  const { texts, photos, result } = useSyncExternalStore(form.subscribe, form.get);
  const inputStyle = useScaledText(styles.input);
  return (
    <PlainPage>
      <PlainText variant="heading" role="heading">
        📸 Dorvak: загрузка фото
      </PlainText>
      {UPLOAD_FIELDS.map((field) => {
        // The field name doubles as label and placeholder: "waist_circumference" reads "waist
        // circumference".
        const name = field.replaceAll('_', ' ');
        return (
          <TextInput
            key={field}
            aria-label={name}
            placeholder={name}
            placeholderTextColor={FAINT_INK}
            keyboardType="numeric"
            value={texts[field]}
            onChangeText={(text) => form.edit(field, text)}
            style={inputStyle}
          />
        );
      })}
      {SLOTS.map(([slot, title]) => (
        <View key={slot} style={styles.row}>
          <PlainButton title={title} onPress={() => form.pickImage(slot)} />
          {!!photos[slot] && <Image aria-hidden source={{ uri: photos[slot] }} style={styles.thumbnail} />}
        </View>
      ))}
      <PlainButton title="Отправить" onPress={form.handleSubmit} />
      <PlainText aria-live="polite" style={styles.result}>
        {result}
      </PlainText>
    </PlainPage>
  );
}

/**
 * The monospaced result keeps the indentation of the JSON answer readable.
 */
const styles = StyleSheet.create({
  input: {
    minHeight: TOUCH_SIZE,
    paddingHorizontal: space.md,
    borderWidth: 1,
    borderColor: FAINT_INK,
    borderRadius: 4,
    color: INK,
    fontSize: 16,
  },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.md },
  thumbnail: { width: 80, height: 80 },
  result: { fontFamily: 'monospace' },
});
