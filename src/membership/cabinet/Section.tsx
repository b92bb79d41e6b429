import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';

/** A card with a line under its title. */
export function Section({
  title,
  subtitle,
  children,
}: {
  title: string;
  subtitle: string;
  children?: ReactNode;
}) {
  return (
    <Card>
      <View>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {title}
        </AppText>
        <AppText variant="small" tone="muted">
          {subtitle}
        </AppText>
      </View>
      {children}
    </Card>
  );
}
