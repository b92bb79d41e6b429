/*
 * Draws one catalogue programme as a card that is a single button leading to its page. The
 * category supplies the tag, icon, accent colour and a fallback description, while the programme
 * supplies the texts, the picture and, if it is active for the member, a quota. The same values
 * feed both the visible layout and the spoken label, so a change to one usually needs a change to
 * the other.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { resolveSupplyThumbnailUri } from '../images/supplyImages';
import { SupplyPicture } from '../images/SupplyPicture';
import { formatQuotaValue } from '../quota/formatQuotaValue';
import { QuotaRow } from '../quota/QuotaRow';
import type { SupplyCatalogProgram } from '../records/supplyProgram';
import { categoryLook } from './categoryLook';

/**
 * Bundled pictures by programme id. Each path is written out as a literal because Metro resolves
 * require calls when it builds the bundle and can't follow a computed path. An id without an entry
 * gives undefined, and then no built-in picture is passed on.
 */
const PICTURES = new Map<string, number>([
  ['protein_module', require('../../../assets/supply/protein_module.webp')],
  ['carb_module', require('../../../assets/supply/carb_module.webp')],
  ['mass_module', require('../../../assets/supply/mass_module.webp')],
  ['creatine_module', require('../../../assets/supply/creatine_module.webp')],
]);

/** The whole card opens the programme. */
export function ProgramCard({ program }: { program: SupplyCatalogProgram }) {
  const { id, title, subtitle, category, period_days, calculated_volume_text } = program;
  const { tag, icon, accent, role } = categoryLook(category);
  const largeText = useLargeText();
  // An empty text falls back to the category's role as well, not just a missing one, so the row
  // with the shield isn't left blank by ''.
  const volume = calculated_volume_text || role;
  // Only the first bar is shown, and only for an active programme. An active one with no bars
  // gives undefined, which leaves the quota out of both the card and the label.
  const quota = program.is_active_for_user ? program.quota_bars[0] : undefined;
  // The label is put together by hand so that a screen reader gets one sentence-like text for the
  // whole button. Empty parts are filtered out before joining: a title and a volume without
  // subtitle or quota are read as "title. volume", with no stray stops.
  const spoken = [
    title,
    subtitle,
    volume,
    quota && `${quota.title}: осталось ${formatQuotaValue(quota.remain, quota.unit)}`,
  ];

  return (
    <Tappable
      aria-label={spoken.filter(Boolean).join('. ')}
      onPress={() => router.push({ pathname: '/supply/[id]', params: { id } })}
    >
      <VmPremiumPanel contentStyle={styles.card}>
        <View style={styles.words}>
          <View style={styles.line}>
            <View style={[styles.tag, { borderColor: accent, backgroundColor: withOpacity(accent, 0.12) }]}>
              <Icon name={icon} size={16} color={accent} />
              <AppText variant="eyebrow" color={accent}>
                {tag}
              </AppText>
            </View>
            {period_days !== null && (
              <AppText variant="meta" tone="muted">
                {`${period_days} дней`}
              </AppText>
            )}
          </View>
          <View>
            <AppText variant="subheading" numberOfLines={2}>
              {title}
            </AppText>
            <AppText variant="small" tone="muted" numberOfLines={2}>
              {subtitle}
            </AppText>
          </View>
          <View style={styles.volume}>
            <Icon name="shield-check-outline" size={16} color={accent} />
            <AppText variant="small" tone="soft" style={styles.shrinking}>
              {volume}
            </AppText>
          </View>
          {quota && <QuotaRow bar={quota} color={accent} />}
        </View>

        <View style={[styles.side, largeText && styles.wide]}>
          <View style={styles.picture}>
            <SupplyPicture
              uri={resolveSupplyThumbnailUri(program.preview_image)}
              builtIn={PICTURES.get(id)}
            />
          </View>
          <View style={styles.open}>
            <AppText variant="smallStrong" tone="accent">
              Открыть
            </AppText>
            <Icon name="chevron-right" tone="accent" />
          </View>
        </View>
      </VmPremiumPanel>
    </Tappable>
  );
}

/**
 * The words ask for 180 points and grow into what is left beside the picture column; where both
 * don't fit, the column wraps below. With large text the column takes the full width, which forces
 * that wrap and lays the picture and the button side by side. The picture's height follows from
 * its width: 92 × 600 / 512 is about 108 points, so the space is reserved before the image has
 * loaded.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', flexWrap: 'wrap', gap: space.md, padding: space.lg },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 180, gap: space.sm },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  tag: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.sm,
    paddingVertical: space.xs,
    borderWidth: 1,
    borderRadius: radius.pill,
  },
  // Level with the button, however short the subtitle is.
  volume: { flexDirection: 'row', alignItems: 'center', gap: space.xs, marginTop: 'auto', minHeight: 30 },
  shrinking: { flexShrink: 1 },
  side: { alignItems: 'center', justifyContent: 'space-between', gap: space.sm },
  wide: { width: '100%', flexDirection: 'row' },
  picture: { width: 92, aspectRatio: 512 / 600 },
  open: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: space.md,
    paddingRight: space.xs,
    paddingVertical: space.xs,
    borderWidth: 1,
    borderColor: lines.accent,
    borderRadius: radius.pill,
  },
});
