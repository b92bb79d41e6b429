import type { Href } from 'expo-router';
import type { ReactNode } from 'react';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import type { IconName } from '@/ui/Icon';
import { Screen } from '@/ui/Screen';

interface ComingSoonScreenProps {
  title: string;
  icon: IconName;
  /** One sentence on what will be here. */
  text: string;
  /** Where the arrow leads when nothing lies behind. A tab with a button of its own has no arrow. */
  back?: Href;
  children?: ReactNode;
}

/** Stands at the route of a part of the app that is not built yet, so that no link ends in an error. */
export function ComingSoonScreen({ title, icon, text, back, children }: ComingSoonScreenProps) {
  return (
    <Screen title={title} onBack={back && (() => goBack(back))}>
      <EmptyState icon={icon} title="Раздел готовится" text={text}>
        {children}
      </EmptyState>
    </Screen>
  );
}
