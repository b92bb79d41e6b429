import { type ReactNode, type Ref, useDeferredValue } from 'react';
import type { ScrollView } from 'react-native';
import { Body } from '@/ui/Body';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { Screen } from '@/ui/Screen';
import { useClosingPanel } from '@/ui/useClosingPanel';
import type { EveningPanelId } from '../dayReviewState';
import { Prose } from '../reading/Prose';
import { EveningDetails } from './EveningDetails';
import { EveningOverview, type EveningOverviewProps } from './EveningOverview';

const eveningPanelTitles: Record<EveningPanelId, string> = {
  answers: 'Вечерние ответы',
  why: 'Почему такой вывод',
  action: 'Шаг на завтра',
  facts: 'Из чего сложился день',
  history: 'Что повторяется',
  feedback: 'Уточнить разбор',
};

interface EveningRoomProps extends EveningOverviewProps {
  panel: EveningPanelId | null;
  onClose: () => void;
  refreshingScreen: boolean;
  onRefresh: () => unknown;
  /** Whether the member is asked for a version of their own. */
  showHypothesis: boolean;
  /** Lets the screen scroll the history to a day. */
  historyRef?: Ref<ScrollView>;
  factsContent: ReactNode;
  historyContent: ReactNode;
  /** These two scroll by themselves. */
  answersContent: ReactNode;
  feedbackContent: ReactNode;
}

/** The day at a glance, and over it one topic at a time. */
export function EveningRoom(room: EveningRoomProps) {
  const { panel, refreshingScreen, onRefresh, onClose } = room;
  const { shown, onClosed } = useClosingPanel(panel);
  // While it is covered, the overview can wait for the answer to a tap in the panel.
  const earlier = useDeferredValue(room);
  const overview = panel === null ? room : earlier;
  return (
    <>
      <Screen refresh={{ refreshing: refreshingScreen, onRefresh }}>
        <EveningOverview {...overview} />
      </Screen>
      <ProfileSidePanel
        open={panel !== null}
        eyebrow="ВЕЧЕРНЯЯ КАРТА"
        title={shown ? eveningPanelTitles[shown] : 'Вечерняя карта'}
        scroll={false}
        onClose={onClose}
        onClosed={onClosed}
      >
        {/* Each topic begins at its top. */}
        {shown && <Topic key={shown} {...room} shown={shown} />}
      </ProfileSidePanel>
    </>
  );
}

type TopicProps = EveningRoomProps & { shown: EveningPanelId };

function Topic(room: TopicProps) {
  const { shown, stale, historyRef } = room;
  if (shown === 'answers') return room.answersContent;
  if (shown === 'feedback' && !stale) return room.feedbackContent;
  return (
    <Body bottomInset={0} scrollRef={shown === 'history' ? historyRef : undefined}>
      <Reading {...room} />
    </Body>
  );
}

function Reading({ shown, narrative, stale, showHypothesis, archiveCount, ...room }: TopicProps) {
  if (shown === 'history') {
    if (archiveCount > 0) return <Unhurried>{room.historyContent}</Unhurried>;
    return (
      <Prose>
        Здесь появятся сохранённые разборы. Для сравнения ситуаций нужно накопить несколько заполненных дней.
      </Prose>
    );
  }
  if (stale) return <Prose>Факты дня изменились. Обнови разбор на главном экране карты.</Prose>;
  if (shown === 'why') return <EveningDetails narrative={narrative} showHypothesis={showHypothesis} />;
  if (shown === 'action') return <EveningDetails narrative={narrative} actionOnly />;
  return room.factsContent;
}

/** What a tap changes here is much to draw: it is done in small pieces, and the phone goes on answering meanwhile. */
const Unhurried = ({ children }: { children: ReactNode }) => useDeferredValue(children);
