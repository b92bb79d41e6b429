import type { ReactNode, Ref } from 'react';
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
  /** Scrolls by itself. */
  answersContent: ReactNode;
  factsContent: ReactNode;
  historyContent: ReactNode;
  feedbackContent: ReactNode;
}

/** The day at a glance, and over it one topic at a time. */
export function EveningRoom(room: EveningRoomProps) {
  const { panel, refreshingScreen, onRefresh, onClose, historyRef } = room;
  const { shown, onClosed } = useClosingPanel(panel);
  return (
    <>
      <Screen refresh={{ refreshing: refreshingScreen, onRefresh }}>
        <EveningOverview {...room} />
      </Screen>
      <ProfileSidePanel
        open={panel !== null}
        eyebrow="ВЕЧЕРНЯЯ КАРТА"
        title={shown ? eveningPanelTitles[shown] : 'Вечерняя карта'}
        scroll={false}
        onClose={onClose}
        onClosed={onClosed}
      >
        {shown === 'answers' ? (
          room.answersContent
        ) : (
          // Each topic begins at its top.
          <Body key={shown} bottomInset={0} scrollRef={shown === 'history' ? historyRef : undefined}>
            {shown && <Topic {...room} shown={shown} />}
          </Body>
        )}
      </ProfileSidePanel>
    </>
  );
}

function Topic({ shown, ...room }: EveningRoomProps & { shown: Exclude<EveningPanelId, 'answers'> }) {
  const { narrative, stale, showHypothesis, archiveCount } = room;
  if (shown === 'history') {
    if (archiveCount > 0) return room.historyContent;
    return (
      <Prose>
        Здесь появятся сохранённые разборы. Для сравнения ситуаций нужно накопить несколько заполненных дней.
      </Prose>
    );
  }
  if (stale) return <Prose>Факты дня изменились. Обнови разбор на главном экране карты.</Prose>;
  if (shown === 'why') return <EveningDetails narrative={narrative} showHypothesis={showHypothesis} />;
  if (shown === 'action') return <EveningDetails narrative={narrative} actionOnly />;
  return shown === 'facts' ? room.factsContent : room.feedbackContent;
}
