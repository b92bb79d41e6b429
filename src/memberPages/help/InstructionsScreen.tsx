/*
 * Shows the help page: a search field, a fixed tip, then the instruction cards and the questions
 * with their answers. Both lists are constants, narrowed at each render by one shared search text.
 * The counts in the section headers and the card for an empty result are derived from the narrowed
 * lists, so there is no second state to keep in step.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { matching } from '@/lib/searchText';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { goBack } from '@/ui/goBack';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Screen } from '@/ui/Screen';
import { SearchField } from '@/ui/SearchField';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, tones } from '@/ui/theme';
import { type FaqItem, QUESTIONS } from './faqItems';
import { type InstructionItem, INSTRUCTIONS } from './instructionItems';

export function InstructionsScreen() {
  // Holds the text just as typed. The clear button is shown unless it is '', so a single space
  // already brings the button up.
  const [search, setSearch] = useState('');
  // The lead and the bullets are searched along with the title, so a card can remain for a word
  // that stands in its last bullet alone.
  const instructions = matching(INSTRUCTIONS, search, ({ title, lead, bullets }) => [
    title,
    lead,
    ...bullets,
  ]);
  // The answer is searched too, though it is folded away at first. A question may therefore be
  // found by a word that is not visible until it is opened.
  const questions = matching(QUESTIONS, search, ({ question, answer }) => [question, answer]);
  return (
    <Screen title="Инструкции" onBack={() => goBack('/(tabs)')}>
      <View>
        <AppText variant="eyebrow" tone="accentSoft">
          Помощь по системе
        </AppText>
        <AppText variant="small" tone="muted">
          Коротко о том, как работает Velmo и что означают основные термины.
        </AppText>
      </View>
      <View style={styles.search}>
        <SearchField
          label="Поиск"
          placeholder="Найти: белок, отклик, AI планер"
          value={search}
          onChangeText={setSearch}
          style={styles.field}
        />
        {search !== '' && (
          <IconButton icon="close-circle" label="Очистить поиск" tone="muted" onPress={() => setSearch('')} />
        )}
      </View>
      <View style={styles.hero}>
        <Icon name="map-search-outline" tone="onAccent" />
        <View style={styles.words}>
          <AppText variant="subheading" tone="onAccent">
            Сначала главное
          </AppText>
          <AppText variant="small" tone="onAccent">
            Чем точнее ты отмечаешь еду, замеры, тренировки и самочувствие, тем точнее AI подстраивает систему
            под твою индивидуальность.
          </AppText>
        </View>
      </View>
      <SectionHeader title="Инструкции" count={instructions.length} />
      {instructions.map((item) => (
        <InstructionCard key={item.id} {...item} />
      ))}
      <SectionHeader title="Вопрос / ответ" count={questions.length} />
      {questions.map((item) => (
        <QuestionCard key={item.id} {...item} />
      ))}
      {instructions.length + questions.length === 0 && (
        <Card title="Ничего не нашлось">
          <AppText tone="muted">Попробуй другое слово: питание, белок, прогресс, доставка.</AppText>
        </Card>
      )}
    </Screen>
  );
}

/**
 * The count is that of the items left by the search and can be 0, as the header stays when its
 * section is empty. The heading role and level let a screen reader jump between the sections.
 */
function SectionHeader({ title, count }: { title: string; count: number }) {
  return (
    <View style={styles.section}>
      <AppText variant="heading" role="heading" aria-level={2}>
        {title}
      </AppText>
      <AppText variant="smallStrong" tone="muted">
        {count}
      </AppText>
    </View>
  );
}

/**
 * Bullets are keyed by their own text, so the texts within one instruction must differ. The dot is
 * hidden from screen readers, which might otherwise read it out before each line.
 */
function InstructionCard({ icon, title, lead, bullets }: InstructionItem) {
  return (
    <Card>
      <View style={styles.line}>
        <View style={styles.icon}>
          <Icon name={icon} tone="accent" />
        </View>
        <AppText variant="subheading" style={styles.words}>
          {title}
        </AppText>
      </View>
      <AppText variant="small">{lead}</AppText>
      <View style={styles.bullets}>
        {bullets.map((bullet) => (
          <View key={bullet} style={styles.bullet}>
            <AppText aria-hidden variant="small" tone="accent">
              •
            </AppText>
            <AppText variant="small" tone="soft" style={styles.words}>
              {bullet}
            </AppText>
          </View>
        ))}
      </View>
    </Card>
  );
}

function QuestionCard({ question, answer }: FaqItem) {
  // Each card keeps its own state, so several answers can be open at once. The state goes when a
  // search removes the card: a question found again later starts folded.
  const [isExpanded, setExpanded] = useState(false);
  return (
    <Tappable aria-expanded={isExpanded} onPress={() => setExpanded(!isExpanded)}>
      <Card>
        <View style={styles.line}>
          <AppText variant="bodyStrong" style={styles.words}>
            {question}
          </AppText>
          <Icon name={isExpanded ? 'chevron-up' : 'chevron-down'} tone="muted" />
        </View>
        {isExpanded && (
          <>
            <Divider />
            <AppText variant="small" tone="soft">
              {answer}
            </AppText>
          </>
        )}
      </Card>
    </Tappable>
  );
}

/**
 * The styles field and words take the width left in their rows, so long text wraps beside an icon.
 */
const styles = StyleSheet.create({
  search: { flexDirection: 'row', alignItems: 'center' },
  field: { flex: 1 },
  hero: {
    flexDirection: 'row',
    gap: space.md,
    padding: space.lg,
    borderRadius: radius.panel,
    backgroundColor: tones.accent,
  },
  section: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  icon: { padding: space.sm, borderRadius: space.md, backgroundColor: surfaces.control },
  words: { flex: 1 },
  bullets: { gap: space.xs },
  bullet: { flexDirection: 'row', gap: space.sm },
});
