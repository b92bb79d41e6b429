import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { BodyMapGraphic } from '@/ui/bodyMap/BodyMapGraphic';
import { BODY_MAP } from '@/ui/bodyMap/bodyMap';
import { Sheet } from '@/ui/Sheet';
import { space } from '@/ui/theme';
import { PhotoGuide } from '../photos/PhotoGuide';
import { GIRTH_KEYS } from './bodyInputState';

const TITLES = {
  measuring: 'Как делать замеры',
  front: 'Фото спереди',
  side: 'Фото сбоку',
  photoHelp: 'Какое фото лучше подойдёт',
};

export type Guide = keyof typeof TITLES;

const WHERE_TO_MEASURE = [
  ['Грудь', 'по самым выступающим точкам, руки опущены'],
  ['Талия', 'самое узкое место, живот расслаблен'],
  ['Бёдра', 'по самой широкой линии ягодиц'],
  ['Шея', 'под кадыком, плечи опущены'],
  ['Бицепс', 'рука согнута и напряжена, самое широкое место'],
];

const PHOTO_ADVICE = [
  'светлый однотонный фон',
  'ровный свет без сильных теней',
  'всё тело целиком в кадре',
  'не обрезать голову и стопы',
  'не втягивать живот',
  'телефон на уровне груди',
  'не закрывать корпус телефоном',
  'фото спереди и сбоку в одной одежде',
];

export function GuideSheet({ guide, onClose }: { guide: Guide | null; onClose: () => void }) {
  // While the sheet slides out it still has something to show.
  const [shown, setShown] = useState<Guide>('measuring');
  if (guide && guide !== shown) setShown(guide);
  return (
    <Sheet open={guide !== null} title={TITLES[shown]} onClose={onClose}>
      {shown === 'measuring' && <MeasuringGuide />}
      {shown === 'photoHelp' && <PhotoAdvice />}
      {(shown === 'front' || shown === 'side') && <LargePhotoGuide side={shown} />}
    </Sheet>
  );
}

/** The share of the window's height that leaves room for the title, so that the figure shows whole. */
const usePictureHeight = () => Math.min(640, useWindowDimensions().height * 0.66);

function LargePhotoGuide({ side }: { side: 'front' | 'side' }) {
  return (
    <View style={[styles.picture, { width: (usePictureHeight() * 2) / 3 }]}>
      <PhotoGuide side={side} />
    </View>
  );
}

function MeasuringGuide() {
  const width = (usePictureHeight() * 0.62 * BODY_MAP.width) / BODY_MAP.height;
  return (
    <>
      <View style={styles.picture}>
        <BodyMapGraphic width={width} marked={GIRTH_KEYS.join(',')} />
      </View>
      <View style={styles.lines}>
        {WHERE_TO_MEASURE.map(([name, place]) => (
          <AppText key={name} variant="small" tone="soft">
            <AppText variant="smallStrong" tone="accent">
              {name}
            </AppText>
            {` — ${place}`}
          </AppText>
        ))}
      </View>
    </>
  );
}

function PhotoAdvice() {
  return (
    <View style={styles.lines}>
      {PHOTO_ADVICE.map((line) => (
        <AppText key={line} tone="soft">{`• ${line}`}</AppText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { alignSelf: 'center', maxWidth: '100%' },
  lines: { gap: space.sm },
});
