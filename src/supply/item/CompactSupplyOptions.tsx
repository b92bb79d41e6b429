import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Dialog } from '@/ui/Dialog';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { resolveSupplyImageUri, resolveSupplyThumbnailUri } from '../images/supplyImages';
import { SupplyPicture } from '../images/SupplyPicture';
import type { SupplyItem } from '../records/supplyItem';
import { compactSupplyGroups, type CompactSupplyGroup, type SupplyChoice } from './optionGroups';

interface CompactSupplyOptionsProps {
  items: readonly SupplyItem[];
  onChoose: (choice: SupplyChoice) => void;
}

/** A card for each product, with a button for each way of choosing it. */
export function CompactSupplyOptions({ items, onChoose }: CompactSupplyOptionsProps) {
  const groups = useMemo(() => compactSupplyGroups(items), [items]);
  const [preview, setPreview] = useState<CompactSupplyGroup | null>(null);
  const close = () => setPreview(null);
  const largeText = useLargeText();
  return (
    <>
      {groups.map((group) => (
        <Card key={group.key} contentStyle={!largeText && styles.card}>
          <Thumbnail
            key={group.image}
            title={group.title}
            uri={resolveSupplyThumbnailUri(group.image)}
            onPress={() => setPreview(group)}
          />
          <View style={[styles.words, !largeText && styles.beside]}>
            <AppText variant="subheading" role="heading" aria-level={3}>
              {group.title}
            </AppText>
            <View style={styles.choices}>
              {group.choices.map((choice) => (
                <ChoiceButton key={choice.key} choice={choice} of={group.title} onPress={onChoose} />
              ))}
            </View>
          </View>
        </Card>
      ))}
      <Dialog
        open={!!preview}
        title={preview?.title ?? ''}
        footer={<Button variant="secondary" label="Закрыть" onPress={close} />}
        onClose={close}
      >
        <View style={styles.picture}>
          <SupplyPicture uri={resolveSupplyImageUri(preview?.image)} />
        </View>
      </Dialog>
    </>
  );
}

interface ThumbnailProps {
  uri: string | null;
  title: string;
  onPress: () => void;
}

function Thumbnail({ uri, title, onPress }: ThumbnailProps) {
  const [isMissing, setMissing] = useState(false);
  return (
    <Tappable
      aria-label={`Изображение: ${title}`}
      disabled={!uri || isMissing}
      onPress={onPress}
      style={styles.thumbnail}
    >
      <SupplyPicture uri={uri} onMissing={() => setMissing(true)} />
    </Tappable>
  );
}

interface ChoiceButtonProps {
  choice: SupplyChoice;
  of: string;
  onPress: (choice: SupplyChoice) => void;
}

function ChoiceButton({ choice, of, onPress }: ChoiceButtonProps) {
  const { label, count } = choice;
  return (
    <Tappable
      aria-label={`${label}${count > 0 ? `, ${count} вкусов` : ''}, ${of}`}
      onPress={() => onPress(choice)}
      style={styles.choice}
      pressedStyle={styles.pressed}
    >
      <AppText variant="smallStrong" tone="accent" style={styles.label}>
        {label}
      </AppText>
      {count > 1 && (
        <View style={styles.badge}>
          <AppText variant="meta" tone="soft">
            {count}
          </AppText>
        </View>
      )}
      <Icon name="chevron-right" tone="accent" />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'flex-start' },
  thumbnail: { width: 76, aspectRatio: 512 / 600 },
  words: { gap: space.sm },
  beside: { flex: 1 },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    maxWidth: '100%',
    paddingLeft: space.md,
    paddingRight: space.sm,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  pressed: { backgroundColor: surfaces.selected },
  label: { flexShrink: 1 },
  badge: {
    minWidth: space.xl,
    alignItems: 'center',
    paddingHorizontal: space.xs,
    paddingVertical: space.xxs,
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
  picture: { width: '100%', aspectRatio: 512 / 600 },
});
