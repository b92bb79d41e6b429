/*
 * Lists a member's inquiries a page at a time and sends the actions taken on them. The offset
 * picks the page that useInquiryFeed supplies, and each item becomes an InquiryCard whose actions
 * go through act. A confirmed action leaves the inquiry's id in a ref, and the next layout of that
 * card uses it to scroll the card back into view. The feed's count of pending inquiries is passed
 * up to the parent.
 */
import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, type ScrollView, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Loading } from '@/ui/Loading';
import { space } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import type { DirectoryInquiry } from './directoryRecords';
import type { InquiryReply } from './DirectoryReply';
import { type InquiryAction, InquiryCard } from './InquiryCard';
import { useDirectorySend } from './useDirectorySend';
import { useInquiryFeed } from './useInquiryFeed';

interface DirectoryInboxProps {
  owner: string;
  /** How many requests wait for the owner's answer. */
  onCount?: (count: number) => void;
  /** Off while nobody looks at it. */
  active?: boolean;
  /** A change of a request waits to be sent again. */
  isWaiting?: boolean;
  /** Stands first. */
  selected?: string;
}

/** The requests that the member has sent to trainers, and those sent to them as a trainer. */
export function DirectoryInbox({
  owner,
  onCount,
  active = true,
  isWaiting = false,
  selected,
}: DirectoryInboxProps) {
  const [offset, setOffset] = useState(0);
  const { busy, message, send } = useDirectorySend(owner, 'Запрос не подтверждён.');
  // The feed is switched off while an action is being sent as well as while the inbox is inactive.
  const { page, error, refresh } = useInquiryFeed(owner, offset, active && !busy);
  const count = page?.pending_count;
  const report = useLatest((waiting: number) => onCount?.(waiting));
  useEffect(() => {
    // Undefined means that no page has come yet. A count of 0 is a real answer and is reported, so
    // the parent can clear what it showed.
    if (count !== undefined) report(count);
  }, [count, report]);

  // These three are refs because scrolling and layout have to read and write them without causing
  // a render.
  const scroller = useRef<ScrollView>(null);
  const scrolledTo = useRef(0);
  // The id of the inquiry whose action was confirmed and whose card has not been laid out since;
  // empty when there is none.
  const settled = useRef('');

  async function act(
    { inquiry_id, revision }: DirectoryInquiry,
    action: InquiryAction,
    reply?: InquiryReply,
  ) {
    // Each call gets a new request id, and base_revision names the revision of the inquiry that
    // was on screen when the member acted. The reply key is left out altogether when there is no
    // reply.
    const confirmed = await send('/inquiries/action', {
      request_id: crypto.randomUuid(),
      base_revision: revision,
      inquiry_id,
      action,
      ...(reply && { reply }),
    });
    // An unconfirmed action marks nothing, so a card that changes size for another reason does not
    // move the list.
    if (confirmed) settled.current = inquiry_id;
  }

  /** Without its form a request is so much lower that it would be gone from the screen, and the answer unseen. */
  function keepInSight(id: string, { y }: LayoutChangeEvent['nativeEvent']['layout']) {
    // Every card reports its layout, so the others are ignored here. Clearing the id makes this a
    // single correction; later layouts of the same card leave the member's scrolling alone.
    if (settled.current !== id) return;
    settled.current = '';
    // Scrolls up only. If the gap were 8, a card at 400 would give 392: a list scrolled to 900
    // jumps there, while one at 300 stays put.
    const top = y - space.sm;
    if (top < scrolledTo.current) scroller.current?.scrollTo({ y: top, animated: false });
  }

  const failure = message || error;
  // A page that has not loaded and a last page both end up as null, which hides the button for the
  // next page.
  const next = page?.next_offset ?? null;
  return (
    <Body
      bottomInset={0}
      scrollRef={scroller}
      onScroll={({ nativeEvent }) => (scrolledTo.current = nativeEvent.contentOffset.y)}
    >
      <AppText variant="subheading" role="heading" aria-level={2}>
        Мои запросы
      </AppText>
      <AppText variant="small" tone="muted">
        Контакты видны только двум участникам запроса. Принятие означает готовность обсудить условия, а не
        начало сопровождения.
      </AppText>
      {!!failure && (
        <AppText variant="small" tone="warning" aria-live="polite">
          {failure}
        </AppText>
      )}
      {!page && !failure && <Loading text="Загружаем запросы" />}
      {page?.items.length === 0 && <AppText tone="soft">Запросов пока нет.</AppText>}
      {selectedFirst(page?.items ?? [], selected).map((inquiry) => (
        <View
          key={inquiry.inquiry_id}
          onLayout={({ nativeEvent }) => keepInSight(inquiry.inquiry_id, nativeEvent.layout)}
        >
          <InquiryCard
            owner={owner}
            inquiry={inquiry}
            busy={busy}
            isWaiting={isWaiting}
            onAct={(action, reply) => void act(inquiry, action, reply)}
          />
        </View>
      ))}
      {next !== null && <EditorAction label="Следующие запросы" onPress={() => setOffset(next)} />}
      <EditorAction
        variant="quiet"
        label={offset > 0 ? 'К последним запросам' : 'Обновить'}
        disabled={busy}
        onPress={() => (offset > 0 ? setOffset(0) : refresh())}
      />
    </Body>
  );
}

/**
 * Reorders the loaded page only: a, b, c with c selected becomes c, a, b. Without a selection, or
 * with one from another page, the order stays as it came.
 */
const selectedFirst = (inquiries: DirectoryInquiry[], selected?: string) => [
  ...inquiries.filter(({ inquiry_id }) => inquiry_id === selected),
  ...inquiries.filter(({ inquiry_id }) => inquiry_id !== selected),
];
