import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import { createPhotoUpload } from './createPhotoUpload';
import { DirectoryPhoto } from './DirectoryPhoto';

interface DirectoryPhotoPickerProps {
  owner: string;
  id: string | null;
  label: string;
  onChange: (id: string | null) => void;
  /** True from the choice of a photo until it has arrived or failed. */
  onBusy?: (isBusy: boolean) => void;
  disabled?: boolean;
}

/** A photo for everybody to see. It is at the service as soon as it is chosen, and shown to nobody before the form is. */
export function DirectoryPhotoPicker({
  owner,
  id,
  label,
  onChange,
  onBusy,
  disabled,
}: DirectoryPhotoPickerProps) {
  const [photo] = useState(() => createPhotoUpload(owner));
  const { isRunning, isHeld, message } = useSyncExternalStore(photo.subscribe, photo.get);
  const report = useLatest(onChange);
  const name = isHeld ? 'Повторить загрузку фото' : 'Выбрать фото';

  async function choose() {
    onBusy?.(true);
    const chosen = await photo.upload();
    if (chosen) report(chosen);
    onBusy?.(false);
  }

  return (
    <View role="group" aria-label={label} style={styles.picker}>
      <AppText variant="smallStrong" tone="soft">
        {label}
      </AppText>
      <View style={styles.line}>
        <DirectoryPhoto owner={owner} id={id} size={100} />
        <View style={styles.actions}>
          <Button
            compact
            variant="secondary"
            label={isRunning ? 'Загружаем фото…' : name}
            busy={isRunning}
            disabled={disabled}
            onPress={() => void choose()}
          />
          {id && (
            <Button
              compact
              variant="quiet"
              label="Убрать фото"
              disabled={disabled || isRunning}
              onPress={() => onChange(null)}
            />
          )}
        </View>
      </View>
      {!!message && (
        <AppText variant="small" tone="warning" aria-live="polite">
          {message}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  picker: { gap: space.sm },
  // Two pickers side by side have the buttons under their photos.
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.md },
  actions: { flexShrink: 1, gap: space.xs },
});
