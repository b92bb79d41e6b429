import { StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { formatDay, localDayAt } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { lines, radius, space } from '@/ui/theme';
import { DirectoryConnect } from './DirectoryConnect';
import { directoryForm } from './directoryForm';
import { channelName, type DirectoryInquiry, hasReply, statusLabel } from './directoryRecords';
import { DirectoryReply, type InquiryReply } from './DirectoryReply';

export type InquiryAction = 'accepted' | 'declined' | 'cancelled';

interface InquiryCardProps {
  owner: string;
  inquiry: DirectoryInquiry;
  busy: boolean;
  onAct: (action: InquiryAction, reply?: InquiryReply) => void;
}

/** One request to a trainer, as its author or that trainer sees it. */
export function InquiryCard({ owner, inquiry, busy, onAct }: InquiryCardProps) {
  const { inquiry_id, revision, author_id, trainer_id, status, message } = inquiry;
  const isTrainer = trainer_id === owner;
  const isPending = status === 'pending';
  const isAccepted = status === 'accepted';
  const isAnswered = hasReply(inquiry);
  return (
    <Card>
      <View>
        <AppText variant="eyebrow" tone="accentSoft">
          {isTrainer ? 'Входящий запрос' : 'Мой запрос тренеру'}
        </AppText>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {inquiry.trainer_name || 'Тренер'}
        </AppText>
        <View style={styles.facts}>
          <AppText variant="smallStrong" tone={isAccepted ? 'success' : 'soft'} aria-live="polite">
            {statusLabel(inquiry)}
          </AppText>
          <AppText variant="small" tone="muted">
            {momentText(inquiry.created_at)}
          </AppText>
        </View>
      </View>
      <Contact channel={inquiry.channel} contact={inquiry.contact} />
      {!!message && <AppText tone="soft">{message}</AppText>}
      {isAnswered && <Reply inquiry={inquiry} showsCode={isTrainer} />}
      {author_id === owner && isAccepted && (
        <DirectoryConnect owner={owner} trainerId={trainer_id} initialCode={inquiry.reply_code} />
      )}
      {isTrainer && !isAnswered && (isPending || isAccepted) && (
        <DirectoryReply
          key={revision}
          place={directoryForm(owner, '/inquiries/action', inquiry_id, revision)}
          busy={busy}
          onSend={(reply) => onAct('accepted', reply)}
        />
      )}
      {isPending && (
        <EditorAction
          variant="quiet"
          label={isTrainer ? 'Отклонить запрос' : 'Отменить запрос'}
          disabled={busy}
          onPress={() => onAct(isTrainer ? 'declined' : 'cancelled')}
        />
      )}
    </Card>
  );
}

function Reply({ inquiry, showsCode }: { inquiry: DirectoryInquiry; showsCode: boolean }) {
  const { reply_message, reply_channel, reply_contact, reply_code } = inquiry;
  return (
    <View style={styles.reply}>
      <AppText variant="smallStrong" tone="accentSoft">
        Ответ тренера
      </AppText>
      <AppText selectable>{reply_message}</AppText>
      {!!reply_contact && <Contact channel={reply_channel} contact={reply_contact} />}
      {showsCode && !!reply_code && (
        <AppText variant="small" tone="muted">
          {'Код тренера '}
          <AppText selectable variant="smallStrong" tone="text">
            {reply_code}
          </AppText>
        </AppText>
      )}
    </View>
  );
}

const Contact = ({ channel, contact }: { channel: string; contact: string }) => (
  <AppText selectable variant="small" tone="soft">
    {`${channelName(channel)} · ${contact}`}
  </AppText>
);

/** "11.03.2026, 09:30" by the phone's clock; empty for no moment. */
function momentText(iso: string): string {
  const timeMs = Date.parse(iso);
  if (Number.isNaN(timeMs)) return '';
  const moment = new Date(timeMs);
  const time = [moment.getHours(), moment.getMinutes()].map((part) => String(part).padStart(2, '0'));
  return `${formatDay(localDayAt(timeMs))}, ${time.join(':')}`;
}

const styles = StyleSheet.create({
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm },
  reply: {
    gap: space.xs,
    padding: space.md,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
  },
});
