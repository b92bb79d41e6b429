/*
 * Wraps content in a panel with standard spacing and puts an optional heading above it.
 */
import { StyleSheet } from 'react-native';
import { AppText } from './AppText';
import { space } from './theme';
import { VmPremiumPanel, type VmPremiumPanelProps } from './VmPremiumPanel';

/** A panel with the usual padding and gaps. */
export function Card({ title, children, contentStyle, ...panel }: VmPremiumPanelProps & { title?: string }) {
  // The caller's `contentStyle` comes last and can override the gap or padding. An empty title is
  // left out altogether, so it adds no gap.
  return (
    <VmPremiumPanel contentStyle={[styles.content, contentStyle]} {...panel}>
      {!!title && (
        <AppText variant="subheading" role="heading" aria-level={2}>
          {title}
        </AppText>
      )}
      {children}
    </VmPremiumPanel>
  );
}

const styles = StyleSheet.create({ content: { gap: space.md, padding: space.lg } });
