import { AppText } from '@/ui/AppText';

/** How a change has ended. */
export function FormMessage({ text }: { text: string }) {
  if (!text) return null;
  return (
    <AppText variant="small" tone="soft" centered aria-live="polite">
      {text}
    </AppText>
  );
}
