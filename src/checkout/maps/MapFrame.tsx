import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { WebPage } from '@/platform/WebPage';
import type { WebPageHandle, WebPageProps } from '@/platform/WebPage.types';
import { AppText } from '@/ui/AppText';
import { Spinner } from '@/ui/Spinner';
import { lines, radius, space } from '@/ui/theme';
import { MAP_GROUND } from './buildMapPage';

const HEIGHT = 460;

interface MapFrameProps extends Pick<
  WebPageProps,
  'html' | 'label' | 'onLoadStart' | 'onLoad' | 'onFailure'
> {
  /** Gets the page's handle, and null when the page is gone. */
  attach: (page: WebPageHandle | null) => void;
  documentUrl: string;
  /** Other addresses that the page may have. */
  isAllowedUrl: (url: string) => boolean;
  onMessage: (text: string) => void;
  /** Shown until there is a map; null from then on. */
  waitingText: string | null;
  hidden?: boolean;
  /** What lies over the map. It takes no taps. */
  children?: ReactNode;
}

/** Holds a carrier's map page, keeps it to its own addresses and listens to nobody else. */
export function MapFrame({
  attach,
  documentUrl,
  isAllowedUrl,
  onMessage,
  waitingText,
  hidden,
  children,
  ...page
}: MapFrameProps) {
  // Android names a sender by its origin alone.
  const isFromMap = (url: string) =>
    url === documentUrl || url === new URL(documentUrl).origin || isAllowedUrl(url);
  return (
    <View style={[styles.frame, hidden && styles.hidden]}>
      <WebPage
        {...page}
        ref={attach}
        baseUrl={documentUrl}
        mayNavigate={(url) => url === documentUrl || isAllowedUrl(url)}
        onMessage={(text, senderUrl) => {
          if (isFromMap(senderUrl)) onMessage(text);
        }}
      />
      {waitingText !== null && (
        <View role="status" style={[StyleSheet.absoluteFill, styles.cover]}>
          <Spinner size={32} tone="onAccent" />
          <AppText tone="onAccent" centered>
            {waitingText}
          </AppText>
        </View>
      )}
      <View style={[StyleSheet.absoluteFill, styles.overlay]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    height: HEIGHT,
    // On the map a finger moves the map: beside it there is room for one that scrolls the page.
    marginHorizontal: space.lg,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: lines.soft,
    borderRadius: radius.control,
    backgroundColor: MAP_GROUND,
  },
  hidden: { display: 'none' },
  cover: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.lg,
    padding: space.xl,
    backgroundColor: MAP_GROUND,
  },
  overlay: { pointerEvents: 'none' },
});
