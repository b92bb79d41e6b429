/*
 * Shows one inquiry from either side and offers the steps its status allows. Whether the owner is
 * the inquiry's trainer decides the heading, the wording and the actions; a reply, once there, is
 * shown to both. The trainer can answer through DirectoryReply, and the author of an accepted
 * inquiry goes on to DirectoryConnect with the code from the reply. The card changes nothing in
 * the inquiry itself: its own actions go up through onAct.
 */
import { StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { readMoment } from '@/lib/moments';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { lines, radius, space } from '@/ui/theme';
import { DirectoryConnect } from './DirectoryConnect';
import { directoryForm } from './directoryForm';
import { channelName, type DirectoryInquiry, hasReply, statusLabel } from './directoryRecords';
import { DirectoryReply, type InquiryReply } from './DirectoryReply';

/**
 * Accepting and declining are the trainer's actions, cancelling is the author's.
 */
export type InquiryAction = 'accepted' | 'declined' | 'cancelled';

interface InquiryCardProps {
  owner: string;
  inquiry: DirectoryInquiry;
  busy: boolean;
  /** A change of a request waits to be sent again. */
  isWaiting: boolean;
  /**
   * The reply comes along only with 'accepted'; the other two actions are called without it.
   */
  onAct: (action: InquiryAction, reply?: InquiryReply) => void;
}

/** One request to a trainer, as its author or that trainer sees it. */
export function InquiryCard({ owner, inquiry, busy, isWaiting, onAct }: InquiryCardProps) {
  // The revision goes into both the key and the place of the reply form, so a changed inquiry gets
  // a freshly mounted form with a draft place of its own.
  const { inquiry_id, revision, author_id, trainer_id, status, message } = inquiry;
  // Whoever isn't the trainer gets the author's wording. Connecting is stricter and compares
  // author_id with the owner as well.
  const isTrainer = trainer_id === owner;
  const isPending = status === 'pending';
  const isAccepted = status === 'accepted';
  // Kept apart from the status, since an inquiry can be accepted and still have no reply. In that
  // case the trainer still gets the reply form, but no button to decline, as that one needs a
  // pending status.
  const isAnswered = hasReply(inquiry);
  const trainer = inquiry.trainer_name || 'Тренер';
  // The contact the author left. The trainer sees it as the heading; the author sees it as a line
  // below, to check what was sent.
  const contact = contactText(inquiry.channel, inquiry.contact);
  return (
    <Card>
      <View>
        <AppText variant="eyebrow" tone="accentSoft">
          {isTrainer ? `Входящий запрос · ${trainer}` : 'Мой запрос тренеру'}
        </AppText>
        {/* A trainer tells the requests apart by who has sent them. */}
        <AppText selectable={isTrainer} variant="subheading" role="heading" aria-level={2}>
          {isTrainer ? contact : trainer}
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
      {!isTrainer && <Contact>{contact}</Contact>}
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
          isWaiting={isWaiting}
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

/**
 * The code appears as text only for the trainer who sent it. The author of an accepted inquiry
 * gets it already passed to DirectoryConnect as initialCode, so it needn't be copied by hand.
 */
function Reply({ inquiry, showsCode }: { inquiry: DirectoryInquiry; showsCode: boolean }) {
  const { reply_message, reply_channel, reply_contact, reply_code } = inquiry;
  return (
    <View style={styles.reply}>
      <AppText variant="smallStrong" tone="accentSoft">
        Ответ тренера
      </AppText>
      <AppText selectable>{reply_message}</AppText>
      {!!reply_contact && <Contact>{contactText(reply_channel, reply_contact)}</Contact>}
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

/**
 * Selectable, so that a phone number or a username can be copied. It takes a single string, which
 * is why callers join the channel and the contact first.
 */
const Contact = ({ children }: { children: string }) => (
  <AppText selectable variant="small" tone="soft">
    {children}
  </AppText>
);

const contactText = (channel: string, contact: string) => `${channelName(channel)} · ${contact}`;

/**
 * A time that can't be read gives an empty text, so the card shows its status without a date
 * instead of failing.
 */
function momentText(iso: string): string {
  const moment = readMoment(iso);
  return moment ? `${moment.day}, ${moment.time}` : '';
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
