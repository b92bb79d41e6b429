/*
 * Gives evening content a common surface with a gold kicker, an optional level 2 heading and then
 * whatever children it is handed.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { AppText } from '@/ui/AppText';
import { radius, space } from '@/ui/theme';
import { eveningColors } from './eveningColors';

interface EveningPanelProps extends ViewProps {
  kicker: string;
  title?: string;
  titleLines?: number;
}

/**
 * The caller's style is taken out of the rest and merged after the panel's own, so it can override
 * single values; left in the rest, it would replace the whole style array.
 */
export function EveningPanel({ kicker, title, titleLines, children, style, ...rest }: EveningPanelProps) {
  return (
    <View style={[styles.panel, style]} {...rest}>
      <AppText variant="eyebrow" color={eveningColors.gold}>
        {kicker}
      </AppText>
      {!!title && (
        <AppText variant="heading" role="heading" aria-level={2} numberOfLines={titleLines}>
          {title}
        </AppText>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    gap: space.md,
    padding: space.lg,
    borderRadius: radius.panel,
    backgroundColor: eveningColors.surface,
  },
});
