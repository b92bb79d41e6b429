import { createContext, type ReactNode, use } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Body, type BodyProps } from '@/ui/Body';
import { Loading } from '@/ui/Loading';
import { Overlay } from '@/ui/Overlay';
import { OverlayHeader } from '@/ui/OverlayHeader';
import { surfaces } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { usePresence } from '@/ui/usePresence';
import { useShortScreen } from '@/ui/useShortScreen';

/** True while the page that opens the window may not be shown. */
export const IsLocked = createContext(false);

interface EditorWindowProps extends Pick<BodyProps, 'footer' | 'scroll'> {
  title: string;
  /** Keeps what it holds, with its place, but shows nothing of it. */
  hidden?: boolean;
  /** While a save runs nothing closes it, the back button neither. */
  closeDisabled: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** As large as the screen, over the page that opens it. */
export function EditorWindow({
  title,
  hidden: isHidden,
  closeDisabled,
  onClose,
  children,
  ...body
}: EditorWindowProps) {
  const hidden = use(IsLocked) || isHidden;
  const insets = useInsets();
  const presence = usePresence(true);
  const dense = useShortScreen();
  return (
    <Overlay open presence={presence} label={title} onClose={() => !closeDisabled && onClose()}>
      <Animated.View style={[styles.page, { paddingTop: insets.top, opacity: presence.progress }]}>
        <OverlayHeader title={title} closeDisabled={closeDisabled} onClose={onClose} />
        <View style={styles.page}>
          <View aria-hidden={hidden} style={[styles.page, hidden && styles.hidden]}>
            <Body dense={dense} bottomInset={insets.bottom} {...body}>
              {children}
            </Body>
          </View>
          {hidden && (
            <View style={StyleSheet.absoluteFill}>
              <Loading text="Проверяем доступ…" />
            </View>
          )}
        </View>
      </Animated.View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: surfaces.screen },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
