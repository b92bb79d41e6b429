import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';

/** What is paid is a contribution to a programme, not the price of its goods. */
export function ContributionNote() {
  return (
    <Card title="Важно">
      <AppText variant="small" tone="soft">
        Это оформление участия в целевой программе обеспечения. На экране не отображается розничная цена
        отдельного товара или цена за единицу.
      </AppText>
    </Card>
  );
}
