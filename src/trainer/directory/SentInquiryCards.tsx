/*
 * Lists the requests the member has sent to trainers, with their status and a way to open each
 * one. The feed supplies the page and any error; the rows lead to the trainers' screen, with the
 * inquiry's id in the address so that it can be shown first.
 */
import { router } from 'expo-router';
import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { hasReply, statusLabel } from './directoryRecords';
import { useInquiryFeed } from './useInquiryFeed';

interface SentInquiryCardsProps {
  owner: string;
  /** Off while nobody looks at them. */
  enabled?: boolean;
}

/** What has become of the member's requests to trainers. Nothing for whoever has sent none. */
export function SentInquiryCards({ owner, enabled = true }: SentInquiryCardsProps) {
  // enabled is passed on to the feed, so the parent can switch it off while the hook itself is
  // still called on each render, as React requires.
  const { page, error } = useInquiryFeed(owner, 0, enabled);
  // A trainer's feed can also hold requests that others have sent to them, so only those written
  // by the owner are kept. Before the first page is there the list is empty.
  const sent = page?.items.filter(({ author_id }) => author_id === owner) ?? [];
  // An empty list hides the card only while there is no error. After a failed update the card
  // stays to show the warning, together with the rows of a page that is still held.
  if (sent.length === 0 && !error) return null;
  return (
    <Card title="Мои запросы тренерам">
      {!!error && (
        <AppText variant="small" tone="warning" aria-live="polite">
          Не удалось обновить запросы. Повторим автоматически.
        </AppText>
      )}
      <View>
        {sent.map((inquiry) => {
          const isAnswered = hasReply(inquiry);
          return (
            <ListRow
              key={inquiry.inquiry_id}
              title={inquiry.trainer_name || 'Тренер'}
              onPress={() =>
                router.push({
                  pathname: '/more/trainers',
                  params: { inbox: '1', inquiry: inquiry.inquiry_id },
                })
              }
            >
              <AppText variant="small" tone="soft" aria-live="polite">
                {isAnswered ? `${statusLabel(inquiry)} · Тренер ответил` : statusLabel(inquiry)}
              </AppText>
              <AppText variant="smallStrong" tone="accent">
                {isAnswered ? 'Посмотреть условия' : 'Посмотреть запрос'}
              </AppText>
            </ListRow>
          );
        })}
      </View>
      <Button
        variant="quiet"
        label="Все отправленные запросы"
        onPress={() => router.push('/more/trainers?inbox=1')}
      />
    </Card>
  );
}
