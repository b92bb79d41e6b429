/*
 * Shows one announcement in a sheet and records what the user does with it. Showing it sends a
 * "read" receipt, while the closing and agreeing buttons send theirs first and close the sheet
 * only once it is recorded. A failed receipt or link leaves its message in the footer, tied to the
 * user and notice that it belongs to.
 */
import { router, type Href } from 'expo-router';
import { useEffect, useState } from 'react';
import {
  actionLabelOf,
  actionTarget,
  completes,
  titleOf,
  type Announcement,
  type ReceiptEvent,
} from '@/lib/announcements/announcement';
import { recordReceipt } from '@/lib/announcements/receipts';
import { readRecord, readText } from '@/lib/read';
import { links } from '@/platform/links';
import { AppText } from './AppText';
import { Button } from './Button';
import { Notice } from './Notice';
import { Sheet } from './Sheet';
import { useLatest } from './useLatest';

interface AnnouncementDetailProps {
  /** The sheet is open while there is one. */
  item: Announcement | null;
  userId: string;
  onClose: () => void;
  /** A receipt has settled the item. */
  onConfirmed?: () => void;
}

/** A notice in full. Opening, closing and agreeing to it are each recorded for the service. */
export function AnnouncementDetail({ item, userId, onClose, onConfirmed }: AnnouncementDetailProps) {
  // Identifies the user and notice together, and is null while the sheet is closed.
  const subject = item && `${userId} ${item.notification_id}`;
  const [failure, setFailure] = useState<{ subject: string | null; text: string } | null>(null);
  // Setting state during render drops the old message before another notice is shown with it. The
  // condition turns false right after, so this doesn't loop.
  if (failure && failure.subject !== subject) setFailure(null);
  // Keeps the subject of the render in which the action began, so a link that fails after the
  // notice has changed doesn't report under the new one.
  const fail = (text: string) => setFailure({ subject, text });

  // Resolves to false instead of rejecting, which lets the effect ignore the result and
  // `closeWith` decide by it.
  const record = useLatest(async (event: ReceiptEvent): Promise<boolean> => {
    if (!item) return false;
    try {
      await recordReceipt(userId, item, event);
    } catch (error) {
      fail(readText(readRecord(error).message));
      return false;
    }
    if (completes(item, event)) onConfirmed?.();
    return true;
  });

  // Depends on the subject rather than the item, so a fresh object for the same notice doesn't by
  // itself send a second "read".
  useEffect(() => {
    if (subject) void record('read');
  }, [subject, record]);

  async function closeWith(event: ReceiptEvent) {
    if (await record(event)) onClose();
  }

  function openAction(notice: Announcement) {
    const target = actionTarget(notice);
    if (target === 'web') links.open(notice.action_url).catch(() => fail('Не удалось открыть ссылку.'));
    if (target === 'app') router.push(notice.action_url as Href);
  }

  // While agreement is due, its button takes the primary look and the link's button steps back to
  // secondary.
  const asksToAgree = item?.confirmation_mode === 'acknowledged' && !item.confirmed;
  return (
    <Sheet
      open={item !== null}
      title={item ? titleOf(item) : ''}
      closeLabel="Закрыть уведомление"
      onClose={() => void closeWith('dismissed')}
      footer={
        <>
          {/* Beside the buttons, not after a long message: it tells why the sheet stays open. */}
          {!!failure?.text && <Notice kind="error" text={failure.text} />}
          {!!item?.action_url && (
            <Button
              label={actionLabelOf(item)}
              variant={asksToAgree ? 'secondary' : 'primary'}
              onPress={() => openAction(item)}
            />
          )}
          {asksToAgree && <Button label="Понятно" onPress={() => void closeWith('acknowledged')} />}
          <Button label="Закрыть" variant="quiet" onPress={() => void closeWith('dismissed')} />
        </>
      }
    >
      {!!item?.message && (
        <AppText tone="soft" selectable>
          {item.message}
        </AppText>
      )}
    </Sheet>
  );
}
