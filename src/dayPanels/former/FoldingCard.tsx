/*
 * Draws a card whose heading opens and folds its content. Whether it is open is up to the parent:
 * a press calls `onToggle`, and nothing moves until a new `isOpen` comes in. Folding unmounts the
 * children, so anything they must remember has to be kept above this card.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';

interface FoldingCardProps {
  title: string;
  isOpen: boolean;
  onToggle: () => void;
  children: ReactNode;
}

export function FoldingCard({ title, isOpen, onToggle, children }: FoldingCardProps) {
  return (
    <Card>
      <Tappable aria-expanded={isOpen} onPress={onToggle}>
        <View style={styles.head}>
          <AppText variant="subheading" style={styles.title}>
            {title}
          </AppText>
          <View style={styles.action}>
            <AppText variant="smallStrong" tone="accent">
              {isOpen ? 'Скрыть' : 'Открыть'}
            </AppText>
            <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="accent" />
          </View>
        </View>
      </Tappable>
      {isOpen && children}
    </Card>
  );
}

/**
 * The growing title pushes the action to the right edge. If the action wraps onto a line of its
 * own, `flex-end` keeps it there.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: space.xs,
  },
  title: { flexGrow: 1 },
  action: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
});
