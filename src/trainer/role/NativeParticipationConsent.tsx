/*
 * Puts the opening sentence of the terms above a checkbox and unfolds the whole text on request.
 * The sentence ends at the first full stop, exclamation or question mark that has a space or the
 * end after it, so "Ставка 2.5 процента. Далее" gives "Ставка 2.5 процента." The search stays
 * within the first line: a sentence that runs on past a line break is not found, and the whole
 * text shows.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Checkbox } from '@/ui/Checkbox';
import { DocumentPassage } from '@/ui/DocumentReader';
import { space } from '@/ui/theme';

interface NativeParticipationConsentProps {
  /** The whole terms. Only their first sentence shows until the member asks for the rest. */
  text: string;
  /**
   * Held by the parent; a press reports through onChange and shows once the parent passes the new
   * value back.
   */
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
}

export function NativeParticipationConsent({
  text,
  checked,
  onChange,
  disabled,
}: NativeParticipationConsentProps) {
  // Kept apart from disabled, so the terms can be read while the checkbox is locked.
  const [isOpen, setOpen] = useState(false);
  return (
    <View>
      <AppText tone="soft">{firstSentence(text)}</AppText>
      <Checkbox
        label="Согласен с условиями участия"
        checked={checked}
        disabled={disabled}
        onChange={onChange}
      />
      <Button
        variant="quiet"
        compact
        aria-expanded={isOpen}
        label={`${isOpen ? 'Скрыть' : 'Читать'} условия участия ${isOpen ? '▴' : '▾'}`}
        onPress={() => setOpen(!isOpen)}
        style={styles.link}
      />
      {isOpen && (
        <Card title="Условия участия">
          <DocumentPassage text={text} selectable />
        </Card>
      )}
    </View>
  );
}

/** Of the first line; a text without one is shown whole. */
export const firstSentence = (text: string) => (/^.*?[.!?](?=\s|$)/.exec(text)?.[0] ?? text).trim();

const styles = StyleSheet.create({ link: { marginLeft: -space.lg } });
