/*
 * Shows what today's reading rests on, with three layers to choose from: the conclusion, the cause
 * and the facts. Each layer has a function that turns the day into a list of blocks, and
 * `TodaysFacts` calls the one that `layer` names. The response to food, the tabs, the meals and
 * the similar days stand around that list whichever layer is chosen. The narrative and the
 * evidence may each be null, so every part tests for its own source.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { space, tones } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { DayRow } from '../archive/DayRow';
import { RememberTrace } from '../archive/RememberTrace';
import type { DossierLayer } from '../dayReviewState';
import { fmt } from '../labels/fmt';
import { MacroRail } from '../labels/MacroRail';
import { CausalMapPanel } from '../reading/CausalMapPanel';
import { DayFoodResponsePanel } from '../reading/DayFoodResponsePanel';
import { DeepReadingPanel } from '../reading/DeepReadingPanel';
import { DossierModeTabs, type DossierLayer as LayerTab } from '../reading/DossierModeTabs';
import { InsightLine } from '../reading/InsightLine';
import { PersonalMirrorPanel } from '../reading/PersonalMirrorPanel';
import { Prose } from '../reading/Prose';
import { ReadingSection } from '../reading/ReadingSection';
import { StoryArcPanel } from '../reading/StoryArcPanel';
import { Tag } from '../reading/Tag';
import type { DayEvidence } from '../records/dayEvidence';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { FactTiles } from './FactTiles';
import { isEstablished } from './isEstablished';
import { MarkedNames } from './MarkedBox';

const { green, red, violet } = vmPremiumTheme.colors;

interface TodaysFactsProps {
  narrative: DayReviewNarrative | null;
  evidence: DayEvidence | null;
  archiveItems: DayReviewArchiveItem[];
  /**
   * Held by the caller and changed through `onLayer`. A further layer would need a function in the
   * lookup of `TodaysFacts` and an entry in `layersOf`.
   */
  layer: DossierLayer;
  onLayer: (layer: DossierLayer) => void;
  onOpenDay: (ymd: string) => void;
}

/** What the reading of today was made from. The room shows it only for an evening that is saved and up to date. */
export function TodaysFacts({ layer, onLayer, ...day }: TodaysFactsProps) {
  // `day` is the rest of the props, without the layer and its callback. The same object goes to
  // the block functions and to `layersOf`, so that blocks and counts are made from one source.
  const { narrative, evidence, archiveItems } = day;
  // The object holds the functions themselves, and only the chosen one is called. Parts that are
  // missing come back as false, null or undefined, and the filter takes them out: for the facts,
  // no notes but some evidence leaves a list of 1. Without the filter the length would never be 0
  // for such a list, and the line about an empty layer would not appear.
  const blocks = { story: storyBlocks, break: turningPointBlocks, traces: factBlocks }
    [layer](day)
    .filter(Boolean);
  return (
    <>
      <DayFoodResponsePanel response={evidence?.nutrition.day_food_response ?? null} />
      {narrative && isEstablished(archiveItems) && (
        <PersonalMirrorPanel narrative={narrative} evidence={evidence} />
      )}
      <DossierModeTabs value={layer} onChange={onLayer} options={layersOf(day)} />
      {blocks.length ? blocks : <Prose>В этом слое сегодня ничего нет.</Prose>}
      <Meals evidence={evidence} />
      <SimilarDays narrative={narrative} />
    </>
  );
}

type Day = Omit<TodaysFactsProps, 'layer' | 'onLayer'>;

/** Each with the number of its entries. */
const layersOf = ({ narrative, evidence }: Day): LayerTab<DossierLayer>[] => [
  {
    id: 'story',
    label: 'вывод',
    hint: 'почему так',
    icon: 'book-open-page-variant',
    count: Number(!!narrative?.story_arc) + Number(!!narrative?.deep_reading),
  },
  {
    id: 'break',
    label: 'причина',
    hint: 'где сломалось',
    icon: 'vector-polyline',
    count: narrative
      ? narrative.chaos_chain.length +
        narrative.personal_features.slice(FEATURES_IN_MIRROR).length +
        narrative.remember_days.length
      : 0,
  },
  {
    id: 'traces',
    label: 'факты',
    hint: 'что видно',
    icon: 'chart-timeline-variant',
    count: (narrative?.tactical_notes.length ?? 0) + Number(!!evidence),
  },
];

/**
 * The blocks are drawn as an array, so each needs a key of its own. Without a narrative all the
 * entries are undefined, and the filter in `TodaysFacts` leaves nothing.
 */
const storyBlocks = ({ narrative }: Day): ReactNode[] => [
  narrative?.story_arc && <StoryArcPanel key="arc" story={narrative.story_arc} />,
  narrative?.deep_reading && <DeepReadingPanel key="deep" reading={narrative.deep_reading} />,
  narrative?.causal_map && <CausalMapPanel key="map" map={narrative.causal_map} />,
];

/** The mirror above shows the first ones. */
const FEATURES_IN_MIRROR = 3;

function turningPointBlocks({ narrative, archiveItems, onOpenDay }: Day): ReactNode[] {
  // An empty list is a proper answer here: the caller then says that the layer holds nothing
  // today.
  if (!narrative) return [];
  const { chaos_chain, remember_days } = narrative;
  // Leaves out the first three: of five features two remain, and of three or fewer none, which
  // also drops the section. The count on the tab uses the same constant, so the two have to change
  // together.
  const features = narrative.personal_features.slice(FEATURES_IN_MIRROR);
  // In the chain and among the features the first entry has an icon, a title and a tone of its
  // own; the later ones share an icon and a title and pass no tone. The order of the facts
  // therefore carries meaning: whichever stands first is presented as the first fact.
  return [
    !!chaos_chain.length && (
      <ReadingSection key="chain" kicker="В какой момент день пошёл не по плану">
        <Prose>
          Здесь показана последовательность фактов. Она помогает найти первое изменение, а не назначить
          виноватого.
        </Prose>
        {chaos_chain.map((fact, index) => (
          <InsightLine
            key={index}
            body={fact}
            {...(index === 0
              ? { icon: 'map-marker-path', title: 'первый факт', tone: red }
              : { icon: 'vector-polyline', title: 'следующий факт' })}
          />
        ))}
      </ReadingSection>
    ),
    !!features.length && (
      <ReadingSection key="features" kicker="Дополнительные наблюдения">
        {features.map((feature, index) => (
          <InsightLine
            key={index}
            body={feature}
            {...(index === 0
              ? { icon: 'account-search', title: 'сравнение', tone: violet }
              : { icon: 'fingerprint', title: 'личный слой' })}
          />
        ))}
      </ReadingSection>
    ),
    !!remember_days.length && (
      <ReadingSection key="remembered" kicker="Похожий день из истории">
        {remember_days.map((day, index) => {
          // A remembered day can be opened only if it has a date and is still among the archive
          // items. Otherwise `onOpen` stays undefined, since there would be no saved day to open.
          const isKept = !!day.ymd && archiveItems.some(({ ymd }) => ymd === day.ymd);
          return (
            <RememberTrace key={index} item={day} onOpen={isKept ? () => onOpenDay(day.ymd) : undefined} />
          );
        })}
      </ReadingSection>
    ),
  ];
}

/**
 * With no narrative the length is undefined, which `!!` turns into false, so the figures can stand
 * without the notes. The first note is titled for a busy schedule, the later ones as things to
 * prepare.
 */
const factBlocks = ({ narrative, evidence }: Day): ReactNode[] => [
  !!narrative?.tactical_notes.length && (
    <ReadingSection key="notes" kicker="Практические замечания">
      <Prose>Это пояснения к сегодняшнему дню. Главный шаг на завтра указан выше.</Prose>
      {narrative.tactical_notes.map((note, index) => (
        <InsightLine
          key={index}
          body={note}
          {...(index === 0
            ? { icon: 'bag-personal', title: 'если снова будет плотный график', tone: green }
            : { icon: 'target', title: 'что подготовить заранее' })}
        />
      ))}
    </ReadingSection>
  ),
  evidence && <DayFigures key="figures" evidence={evidence} precision={narrative?.precision_line} />,
];

function DayFigures({ evidence, precision }: { evidence: DayEvidence; precision?: string }) {
  const { nutrition, movement, training } = evidence;
  const { macros } = nutrition;
  // `||` also replaces an empty precision line, not just a missing one, by the cautious sentence.
  // `FactTiles` uses the labels as keys, so the labels of these facts have to differ from each
  // other.
  return (
    <ReadingSection kicker="Данные дня">
      <Prose>{precision || 'Карта осторожная: часть дня может быть видна не полностью.'}</Prose>
      <View style={styles.rails}>
        <MacroRail name="kcal" value={macros.kcal} />
        <MacroRail name="protein" value={macros.protein} />
        <MacroRail name="fat" value={macros.fat} />
        <MacroRail name="carbs" value={macros.carbs} />
      </View>
      <FactTiles
        facts={[
          { value: fmt(nutrition.confirmed_meals_count), label: 'приёмов отмечено' },
          { value: fmt(movement.steps), label: 'шагов видно' },
          { value: trainingText(training), label: 'тренировка' },
        ]}
      />
      <MarkedNames label="сладкие продукты или напитки" names={nutrition.fast_carb_examples} />
    </ReadingSection>
  );
}

function trainingText({ completed, planned }: DayEvidence['training']): string {
  // Tested first, so a training that was both planned and completed reads 'да', not 'в плане'.
  if (completed) return 'да';
  return planned ? 'в плане' : 'нет';
}

function Meals({ evidence }: { evidence: DayEvidence | null }) {
  // One test for two cases: without evidence the chain gives undefined, without meals 0, and
  // either leaves the section out.
  if (!evidence?.nutrition.meals.length) return null;
  // The name of a meal falls back from its label to its slot and then to a general word. `||` is
  // used so that empty strings are passed over as well.
  return (
    <ReadingSection kicker="Разворот питания">
      {evidence.nutrition.meals.map(({ label, meal_slot, macros, fast_carb_examples }, index) => (
        <View key={index} style={styles.meal}>
          <AppText variant="bodyStrong">{label || meal_slot || 'приём пищи'}</AppText>
          <FigureLine>
            {`${fmt(macros.kcal)} ккал · Б ${fmt(macros.protein, ' г')} · Ж ${fmt(macros.fat, ' г')} · У ${fmt(macros.carbs, ' г')}`}
          </FigureLine>
          {!!fast_carb_examples.length && <Tag text="есть сладкое" color={tones.accent} />}
        </View>
      ))}
    </ReadingSection>
  );
}

function SimilarDays({ narrative }: { narrative: DayReviewNarrative | null }) {
  if (!narrative?.similar_days.length) return null;
  // The score is compared with null and not tested for truth, so that a score of 0 still reads
  // "0%". Only a missing score leaves the note out.
  return (
    <ReadingSection kicker="Похожие дни">
      {narrative.similar_days.map(({ ymd, similarity_score: score, day_type, similarity_reason }, index) => (
        <DayRow
          key={index}
          date={ymd}
          note={score === null ? undefined : `${score}%`}
          title={day_type || 'отмеченный день'}
        >
          {!!similarity_reason && (
            <AppText variant="small" tone="muted">
              {similarity_reason}
            </AppText>
          )}
        </DayRow>
      ))}
    </ReadingSection>
  );
}

const styles = StyleSheet.create({
  rails: { gap: space.md },
  meal: { gap: space.xs },
});
