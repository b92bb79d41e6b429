import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { appState } from '@/platform/appState';
import { Overlay } from '@/ui/Overlay';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { usePresence } from '@/ui/usePresence';
import { EditorAction } from '../kit/EditorAction';
import { PrivatePhoto } from '../kit/PrivatePhoto';
import { photoPath } from './photoRequest';
import { Zoomable } from './Zoomable';

interface NativePhotoReportImageProps {
  /** Whoever looks at it. */
  owner: string;
  id: string;
}

/** A small photo that opens over the whole screen. */
export function NativePhotoReportImage({ owner, id }: NativePhotoReportImageProps) {
  const [isOpen, setOpen] = useState(false);
  const { top } = useInsets();
  const presence = usePresence(isOpen);
  const close = () => setOpen(false);
  // Nobody who takes up the phone later finds it there.
  useEffect(() => appState.subscribe(close), []);

  const path = `/coaching/${photoPath(id)}`;
  return (
    <>
      <Tappable aria-label="Открыть фото на весь экран" onPress={() => setOpen(true)} style={styles.tile}>
        <PrivatePhoto owner={owner} path={path} fit="cover" style={styles.thumbnail} />
      </Tappable>
      <Overlay open={isOpen} presence={presence} label="Фото" onClose={close}>
        <Animated.View style={[styles.page, { paddingTop: top + space.sm, opacity: presence.progress }]}>
          <EditorAction variant="quiet" label="Закрыть ×" onPress={close} />
          <Zoomable>
            <PrivatePhoto
              owner={owner}
              path={path}
              label="Фото"
              unavailable="Фото недоступно. Проверьте разрешение на просмотр."
              style={styles.photo}
            />
          </Zoomable>
        </Animated.View>
      </Overlay>
    </>
  );
}

const styles = StyleSheet.create({
  tile: { borderRadius: radius.control },
  thumbnail: { width: 130, height: 170 },
  page: { flex: 1, gap: space.sm, backgroundColor: surfaces.screen },
  photo: { flex: 1, borderRadius: 0, backgroundColor: surfaces.screen },
});
