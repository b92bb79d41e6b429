import { ScreenHeader } from '@/ui/Screen';

/** Every view of the tab keeps the subtitle's line, so that the title stays put when the plan arrives. */
export function PlanTitle({ subtitle = '\u00a0' }: { subtitle?: string }) {
  return <ScreenHeader title="План" subtitle={subtitle} />;
}
