/*
 * Draws one food of the meal as a pressable text block with its controls beside it, or below it
 * when the text is large. The food's state decides the look: an edit gets a border, and a removal
 * also strikes the name and fades the text. The controls depend on that state, on whether the food
 * has a supply page and on whether the meal can be edited. Every press goes to the shared actions,
 * and the row changes when a new item comes back.
 */
import { memo } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { AutoPlanDraftItem } from '../draft/draftItem';
import { supplyRouteForItem } from '../draft/supplyRoute';
import type { EditorActions } from '../state/editorState';
import { draftItemMetaText, macroLine } from './itemTexts';
import { useEaseIn } from './useEaseIn';

const EDIT_MS = 180;

interface ItemRowProps {
  item: AutoPlanDraftItem;
  editable: boolean;
  saving: boolean;
  actions: EditorActions;
}

/**
 * Drawn again only when one of the props is a different value, so an edit has to arrive as a new
 * item object. An item changed in place would leave the old row on screen.
 */
export const ItemRow = memo(function ItemRow(props: ItemRowProps) {
  const { item, actions } = props;
  const largeText = useLargeText();
  const isEdited = item.state !== 'planned';
  const isRemoved = item.state === 'removed';
  // The name is part of the key so that replacing a food a second time changes the key as well,
  // though its state stays the same. Planned foods share the empty key.
  const opacity = useEaseIn(isEdited ? `${item.state}:${item.name}` : '', EDIT_MS, '');

  // Removal disables only the text block. The controls sit outside it, so the restore button still
  // works and is not faded with the text.
  return (
    <Animated.View
      role="listitem"
      style={[
        styles.row,
        largeText && styles.stacked,
        isEdited && styles.edited,
        isRemoved && styles.removed,
        { opacity },
      ]}
    >
      <Tappable
        disabled={isRemoved}
        onPress={() => actions.openMealDetailForItem(item)}
        style={[styles.food, largeText && styles.aboveControls, isRemoved && styles.faded]}
        pressedStyle={styles.pressed}
      >
        <AppText variant="bodyStrong" style={isRemoved && styles.struck}>
          {item.name}
        </AppText>
        {/* What the member weighs by, so it wraps rather than lose its end. */}
        <FigureLine tone={isEdited && !isRemoved ? 'accent' : 'soft'}>{draftItemMetaText(item)}</FigureLine>
        <FigureLine variant="meta">{macroLine(item)}</FigureLine>
      </Tappable>
      <View style={styles.controls}>
        <Controls {...props} />
      </View>
    </Animated.View>
  );
});

/**
 * The order of the checks matters. Supply comes before the lock, because ordering is possible in a
 * locked meal too; the lock comes before restoring and replacing, because both change the meal.
 */
function Controls({ item, editable, saving, actions }: ItemRowProps) {
  const { name } = item;
  const isRemoved = item.state === 'removed';
  // In a locked meal this is false, which renders as nothing, so the branches below can include it
  // without asking again.
  const remove = editable && (
    <IconButton
      icon="minus"
      tone="danger"
      label={`Убрать: ${name}`}
      disabled={saving}
      onPress={() => actions.removeDraftItem(item)}
      style={styles.apart}
    />
  );

  // A removed food skips this branch even if it has a supply page, or there would be no way to
  // restore it.
  if (supplyRouteForItem(item) && !isRemoved) {
    return (
      <>
        <SupplyButton name={name} onPress={() => actions.openSupplyForItem(item)} />
        {remove}
      </>
    );
  }
  // Stays enabled during a save, since it only explains the lock and changes nothing.
  if (!editable) {
    return (
      <IconButton
        icon="lock-outline"
        tone="muted"
        label={`Почему нельзя изменить: ${name}`}
        onPress={actions.showManualConfirmationLock}
      />
    );
  }
  if (isRemoved) {
    return (
      <IconButton
        icon="restore"
        tone="accent"
        label={`Вернуть: ${name}`}
        disabled={saving}
        onPress={() => actions.restoreDraftItem(item.id)}
      />
    );
  }
  // Left for editable foods that are still in the meal and have no supply page, such as the rice
  // in the tests.
  return (
    <>
      <IconButton
        icon="swap-horizontal"
        tone="accent"
        label={`Заменить: ${name}`}
        disabled={saving}
        onPress={() => actions.openReplacementSheet(item)}
      />
      {remove}
    </>
  );
}

/**
 * The visible word is the same in every row, so the label adds the food's name to tell the buttons
 * apart for a screen reader.
 */
function SupplyButton({ name, onPress }: { name: string; onPress: () => void }) {
  return (
    <Tappable
      aria-label={`Снабжение: ${name}`}
      onPress={onPress}
      style={styles.supply}
      pressedStyle={styles.pressed}
    >
      <Icon name="package-variant-closed" tone="accent" />
      <AppText variant="meta" tone="accent">
        Снабжение
      </AppText>
    </Tappable>
  );
}

/**
 * Each row has a transparent border from the start, so colouring it on an edit does not shift the
 * content by its width. The removed style is applied after the edited one, and its border colour
 * wins where both apply.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: withOpacity(tones.soft, 0.04),
  },
  stacked: { flexDirection: 'column' },
  edited: { borderColor: withOpacity(tones.accent, 0.24) },
  removed: { borderColor: withOpacity(tones.danger, 0.35), backgroundColor: 'transparent' },
  food: {
    flexGrow: 1,
    flexShrink: 1,
    paddingLeft: space.md,
    paddingVertical: 5,
    borderRadius: radius.row,
  },
  aboveControls: { paddingRight: space.md, paddingBottom: 0 },
  faded: { opacity: 0.58 },
  struck: { textDecorationLine: 'line-through' },
  pressed: { backgroundColor: surfaces.selected },
  controls: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  apart: { marginLeft: space.sm },
  supply: { alignItems: 'center', paddingHorizontal: space.sm, borderRadius: radius.control },
});
