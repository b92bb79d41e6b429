/*
 * Shows the state of the profile at a glance: a hero card with progress and one button, then two
 * groups of rows that open panels. What is known about the person comes from a ready `summary`,
 * and a press does nothing but hand a panel's id to `onOpen`. Rows take their titles from
 * `panelTitles` by that same id, so a row can't be named after one panel and open another.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { ProgressRing } from './ProgressRing';
import { type PanelId, panelTitles } from './panelTitles';
import { MAIN_FIELDS, type ProfileSummary } from './summary';

interface OverviewProps {
  summary: ProfileSummary;
  /** If not, the save button is the screen's main action. */
  saved: boolean;
  onOpen: (id: PanelId) => void;
}

export function ProfileOverview({ summary, saved, onOpen }: OverviewProps) {
  // An empty `goal` or `body` gives way to a prompt in its row. `training`, `restrictions` and
  // `membership` are shown as they come, so they need to be readable texts already.
  const { loggedIn, email, goal, body, meals, training, restrictions, membership } = summary;
  return (
    <>
      <Hero summary={summary} saved={saved} onOpen={onOpen} />
      <Group label="НАСТРОЙКИ ПЛАНА">
        <ProfileRow
          id="goal"
          icon="compass-outline"
          subtitle={goal || 'Выберите направление'}
          onOpen={onOpen}
        />
        <ProfileRow
          id="body"
          icon="human-male-height"
          subtitle={body || 'Рост, вес и опыт'}
          onOpen={onOpen}
        />
        <ProfileRow id="meals" icon="silverware-fork-knife" subtitle={`${meals} в день`} onOpen={onOpen} />
        <ProfileRow id="training" icon="dumbbell" subtitle={training} onOpen={onOpen} />
        <ProfileRow id="dietary" icon="food-apple-outline" subtitle={restrictions} onOpen={onOpen} />
      </Group>
      <Group label="ЛИЧНОЕ">
        <ProfileRow
          id="account"
          icon="account-outline"
          subtitle={loggedIn ? email : 'Вход по почте'}
          onOpen={onOpen}
        />
        <ProfileRow id="identity" icon="file-document-outline" subtitle={membership} onOpen={onOpen} />
        <ProfileRow id="system" icon="cog-outline" subtitle="Фото, разрешения и сброс" onOpen={onOpen} />
      </Group>
    </>
  );
}

/**
 * `loggedIn` is asked first: a guest who has chosen a goal still reads the invitation to sign in,
 * and the goal heads the card only after that. The word for meals follows Russian grammar, with «4
 * приёма» but «5 приёмов».
 */
function Hero({ summary: { loggedIn, goal, meals, training, filled }, saved, onOpen }: OverviewProps) {
  const largeText = useLargeText();
  // The ring, its spoken label and the printed figure share this total, so a field added to
  // MAIN_FIELDS changes all three. `filled` has to be counted over the same list, or the ring
  // could pass its end.
  const total = MAIN_FIELDS.length;
  // The button is primary just for a guest with nothing left to save. In the other cases it is
  // secondary, so it doesn't compete with the save button in the footer.
  return (
    <Card variant="hero">
      <View style={[styles.hero, largeText && styles.stacked]}>
        <View style={styles.words}>
          <AppText variant="eyebrow" tone="accentSoft">
            {loggedIn ? 'ВАШ ЛИЧНЫЙ РИТМ' : 'ВАШЕ ПРОСТРАНСТВО'}
          </AppText>
          <AppText variant="heading">
            {loggedIn ? goal || 'Настроим ваш профиль' : 'Начнём знакомство'}
          </AppText>
          <AppText variant="small" tone="soft">
            {loggedIn
              ? `${meals} ${meals < 5 ? 'приёма' : 'приёмов'} пищи · ${training.toLowerCase()}`
              : 'Войдите по почте, чтобы сохранить настройки и продолжить на любом устройстве.'}
          </AppText>
        </View>
        <ProgressRing
          size={largeText ? 52 : 72}
          value={filled}
          max={total}
          label={`Заполнено ${filled} из ${total} полей`}
        >
          <AppText variant="figure" tone="accent">
            {filled}
            <AppText variant="meta" tone="muted">{`/${total}`}</AppText>
          </AppText>
        </ProgressRing>
      </View>
      <Button
        label={loggedIn ? 'Личные данные и условия  →' : 'Войти по почте  →'}
        variant={saved && !loggedIn ? 'primary' : 'secondary'}
        onPress={() => onOpen(loggedIn ? 'identity' : 'account')}
      />
    </Card>
  );
}

/**
 * The label looks small but has the role of a level 2 heading, which lets a screen reader move
 * from group to group.
 */
function Group({ label, children }: { label: string; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <AppText variant="eyebrow" tone="muted" role="heading" aria-level={2}>
        {label}
      </AppText>
      <Card variant="rail" contentStyle={styles.rows}>
        {children}
      </Card>
    </View>
  );
}

/**
 * `onOpen` is picked from the overview's props, so a change to its signature reaches the rows as
 * well.
 */
interface RowProps extends Pick<OverviewProps, 'onOpen'> {
  id: PanelId;
  icon: IconName;
  subtitle: string;
}

/**
 * Title and subtitle are joined into one spoken name, so the current value is read along with the
 * row. With `meals` at 3, the name of that row ends in «3 в день».
 */
function ProfileRow({ id, icon, subtitle, onOpen }: RowProps) {
  const title = panelTitles[id];
  return (
    <ListRow
      title={title}
      subtitle={subtitle}
      icon={icon}
      aria-label={`${title}. ${subtitle}`}
      onPress={() => onOpen(id)}
    />
  );
}

/**
 * `rows` goes to the inside of the card, not its frame. Its zero gap leaves the space between rows
 * to the rows themselves.
 */
const styles = StyleSheet.create({
  hero: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  stacked: { flexDirection: 'column', alignItems: 'stretch' },
  words: { flexGrow: 1, flexShrink: 1, gap: space.xs },
  group: { gap: space.sm, paddingTop: space.sm },
  rows: { gap: 0, paddingVertical: space.xs, paddingHorizontal: space.md },
});
