import type { ViewStyle } from 'react-native';
import { BACKDROP, lines, radius, surfaces } from '@/ui/theme';

/** A notice of the cooperative stays on top even of a blocking update: it may be the one that explains it. */
export const LAYERS = { updateNotice: 20, noticeBanner: 30 };

/** The frame of a card that lies above whatever screen is open. */
export const floatingCard: ViewStyle = {
  flexShrink: 1,
  width: '100%',
  maxWidth: 520,
  borderRadius: radius.panel,
  borderWidth: 1,
  borderColor: lines.accent,
  backgroundColor: surfaces.raised,
  boxShadow: `0 8px 28px ${BACKDROP}`,
};
