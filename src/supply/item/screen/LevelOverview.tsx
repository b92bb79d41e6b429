/*
 * Shows a card with the orderable levels as chips beside a picture of the chosen flavour. Nothing
 * is kept here: the tiers are filtered and labelled on each render, and a press returns the tier's
 * id through onPick. The picture falls back in steps, from the flavour's own image to the bundled
 * package and then to a plain title.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Chips } from '@/ui/Chips';
import { Icon } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useNarrowScreen } from '@/ui/useNarrowScreen';
import { resolveSupplyThumbnailUri } from '../../images/supplyImages';
import { SupplyPicture } from '../../images/SupplyPicture';
import type { SupplyFlavor } from '../../records/supplyItem';
import type { SupplyItemDetail } from '../../records/supplyItemDetail';
import type { SupplyParticipationTier } from '../../records/supplyTier';
import { isTierOrderAllowedByStock } from '../tierStock';
import { formatTierLevelTitle, formatTierPackageWeight } from '../tierTexts';

/**
 * Metro resolves an image `require` while bundling, so the path has to be a literal; the value is
 * a numeric asset handle.
 */
const WHEY_PACKAGE: number = require('../../../../assets/supply/protein_module.webp');
/** Flavours that the service may send without a picture. */
const WHEY_FLAVORS = ['whey_chocolate', 'whey_vanilla', 'whey_strawberry', 'whey_zymlyanika', 'whey_lyam'];

interface LevelOverviewProps {
  detail: SupplyItemDetail;
  flavor: SupplyFlavor | null;
  tiers: SupplyParticipationTier[];
  /**
   * Can name a tier that the stock filter below leaves out; no chip carries the selected id then.
   */
  selectedTierId: string;
  onPick: (tierId: string) => void;
}

/** The quick way: the package, and the levels that can be ordered now. */
export function LevelOverview({ detail, flavor, tiers, selectedTierId, onPick }: LevelOverviewProps) {
  const largeText = useLargeText();
  // The narrow size only matters while the columns stand side by side. The hook comes first in the
  // condition so that it is called on every render, as hooks must be.
  const isNarrow = useNarrowScreen() && !largeText;
  const picture = resolveSupplyThumbnailUri(flavor?.preview_image);
  // Set for a listed flavour even if it has an image of its own; SupplyPicture then receives both
  // sources.
  const builtIn = flavor && WHEY_FLAVORS.includes(flavor.id) ? WHEY_PACKAGE : undefined;
  // Leaves out what the stock doesn't allow, so there can be fewer chips here than tier cards
  // further down, which are drawn for all tiers.
  const levels = tiers.filter(isTierOrderAllowedByStock).map(({ id, title, package_weight_g }) => {
    const level = formatTierLevelTitle(title);
    const weight = formatTierPackageWeight(package_weight_g);
    // If the helpers give 'M' and '1 кг', the chip reads 'M 1 кг' and its spoken text is 'Выбрать
    // уровень M, 1 кг'.
    return { value: id, label: `${level} ${weight}`, spoken: `Выбрать уровень ${level}, ${weight}` };
  });

  return (
    <Card contentStyle={!largeText && styles.columns}>
      <View style={[styles.levels, !largeText && styles.column]}>
        <View style={styles.module}>
          <Icon name="package-variant-closed" size={16} tone="accentSoft" />
          <AppText variant="meta" tone="soft" style={styles.shrinking}>
            {`Модуль: ${detail.program.title}`}
          </AppText>
        </View>
        <AppText variant="smallStrong">Доступные уровни</AppText>
        {levels.length > 0 ? (
          <Chips label="Доступные уровни" options={levels} selected={selectedTierId} onPress={onPick} />
        ) : (
          <AppText variant="small" tone="muted">
            Доступных уровней сейчас нет
          </AppText>
        )}
      </View>
      <View style={[styles.picture, isNarrow && styles.small]}>
        {picture || builtIn ? (
          <SupplyPicture uri={picture} builtIn={builtIn} />
        ) : (
          <AppText variant="small" tone="muted" centered>
            {flavor?.title || detail.item.title}
          </AppText>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', gap: space.sm },
  levels: { gap: space.sm },
  column: { flex: 1 },
  module: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  shrinking: { flexShrink: 1 },
  picture: { width: 124, aspectRatio: 1, alignSelf: 'center', justifyContent: 'center' },
  // Leaves room for two levels side by side.
  small: { width: 92 },
});
