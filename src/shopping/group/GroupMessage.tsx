import { AppText } from '@/ui/AppText';
import type { GroupPanelState } from './createGroupPanel';

interface GroupMessageProps {
  state: GroupPanelState;
  about: GroupPanelState['messageAbout'][];
}

/** The panel's one message stands by the control it answers: the panel's end may be a screen away. */
export function GroupMessage({ state: { message, messageAbout }, about }: GroupMessageProps) {
  if (!message || !about.includes(messageAbout)) return null;
  return (
    <AppText role="status" aria-live="polite" variant="smallStrong" tone="accent">
      {message}
    </AppText>
  );
}
