/*
 * Shows a food response as a coloured badge, its reasons as pills and a short text, with help on
 * how to read it. The same panel serves a single product and a whole meal: the scope picks the
 * wording, while the figures and the colour come from the response. Its only state is whether the
 * help is open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, withOpacity } from '@/ui/theme';
import { Pill, Spread } from '../pieces';
import type { FoodResponse } from './foodResponse';
import { Note } from './Note';

/**
 * The keys are the scopes the panel accepts, so a new entry here widens the type of its scope
 * prop. lookAt is a lower-case fragment without a full stop, because it is set into the middle of
 * a help sentence.
 */
const WORDING = {
  product: {
    title: 'Отклик',
    meaning:
      'Отклик — это как порция поведёт себя в организме: насытит, быстро разгонит голод, даст тяжесть или потянет добрать ещё еды.',
    lookAt: 'смотри на отклик',
  },
  meal: {
    title: 'Отклик приёма',
    meaning:
      'Отклик приёма — это как вся связка продуктов поведёт себя в организме: насытит, даст тяжесть, быстро вернёт голод или потянет добрать ещё еды.',
    lookAt: 'смотри не на один продукт, а на связку',
  },
};

/**
 * The help sits between the reasons and the short text, so opening it pushes the closing lines
 * down. The index is repeated in the help's first heading and paragraph, which ties the
 * explanation to the figure in the badge.
 */
export function FoodResponsePanel({
  response,
  scope,
}: {
  response: FoodResponse;
  scope: keyof typeof WORDING;
}) {
  // The question button flips this, and a tap anywhere on the open help closes it.
  const [isHelpOpen, setHelpOpen] = useState(false);
  // Each reason is also the React key of its pill, so the reasons of one response have to differ
  // from each other. With none, the row of pills is left out and takes no gap.
  const { label, color, indexText, reasons, shortText } = response;
  const { title, meaning, lookAt } = WORDING[scope];
  // Border and fill are the response's own colour at 40% and 9% opacity. They depend on the
  // response, so they can't live in the static styles.
  const tint = { borderColor: withOpacity(color, 0.4), backgroundColor: withOpacity(color, 0.09) };
  return (
    <View style={styles.panel}>
      <Spread>
        <View style={styles.heading}>
          <Icon name="pulse" color={color} />
          <AppText variant="smallStrong" style={styles.title}>
            {title}
          </AppText>
          <IconButton
            icon="help-circle-outline"
            tone="muted"
            label={`${title}: как читать`}
            aria-expanded={isHelpOpen}
            style={styles.helpButton}
            onPress={() => setHelpOpen(!isHelpOpen)}
          />
        </View>
        <View style={[styles.badge, tint]}>
          <AppText variant="meta" color={color}>{`${label} · ${indexText}`}</AppText>
        </View>
      </Spread>
      {reasons.length > 0 && (
        <View style={styles.chips}>
          {reasons.map((reason) => (
            <Pill key={reason}>
              <AppText variant="meta" tone="soft">
                {reason}
              </AppText>
            </Pill>
          ))}
        </View>
      )}
      {isHelpOpen && (
        <Tappable style={styles.help} onPress={() => setHelpOpen(false)}>
          <Note
            title={`Что значит ${indexText}`}
            text={`${meaning} ${indexText} — это сила такого отклика, а не процент цели.`}
          />
          <Note
            title="Из чего собирается"
            text="Белок обычно сильнее насыщает: на его усвоение организм тратит примерно 20-30% энергии. Жиры почти полностью идут в энергию и запас, зато дают плотность и тяжесть. Быстрые углеводы и жидкий сахар легче разгоняют голод. Клетчатка замедляет и смягчает приём."
          />
          <Note
            title="Как читать шкалу"
            text="0-35 — спокойно. 36-60 — нормально, но смотри по голоду. 61-80 — может потянуть добрать. 81-100 — высокий риск: сладкое, жидкие углеводы, много жира или тяжёлая связка."
          />
          <Note
            title="Как использовать"
            text={`Если после такого приёма быстро хочется есть — ${lookAt}. Часто помогает добавить белок или клетчатку, убрать сок/газировку, не ставить жирное и сладкое вечером, а быстрые углеводы переносить ближе к тренировке.`}
          />
        </Tappable>
      )}
      <AppText variant="small" tone="soft">
        {shortText}
      </AppText>
      <AppText variant="meta" tone="muted">
        КБЖУ не меняем: это слой объяснения, не пересчёт калорий.
      </AppText>
    </View>
  );
}

/**
 * The help button's negative margins let its box reach into the gaps around it instead of making
 * the heading taller and wider. The title may shrink and the badge is capped at the full width, so
 * long words wrap inside the panel.
 */
const styles = StyleSheet.create({
  panel: { gap: space.sm },
  heading: { flexDirection: 'row', alignItems: 'center', gap: space.sm, maxWidth: '100%' },
  title: { flexShrink: 1 },
  helpButton: { marginHorizontal: -space.md, marginVertical: -space.sm },
  badge: {
    maxWidth: '100%',
    paddingHorizontal: space.sm,
    paddingVertical: space.xs,
    borderWidth: 1,
    borderRadius: radius.control,
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: space.xs },
  help: { gap: space.md, padding: space.md, borderRadius: radius.control, backgroundColor: surfaces.control },
});
