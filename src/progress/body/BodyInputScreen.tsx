import { router } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { BodyIllustration } from '@/ui/bodyMap/BodyIllustration';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { space, surfaces } from '@/ui/theme';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { useShortScreen } from '@/ui/useShortScreen';
import { PhotoCard, PhotoPair } from '../photos/PhotoCard';
import { PhotoGuide } from '../photos/PhotoGuide';
import type { BodyInputState, Girth, Regime } from './bodyInputState';
import { BodyMeasurementFields } from './BodyMeasurementFields';
import { type BodyInput, createBodyInput } from './createBodyInput';
import { type Guide, GuideSheet } from './GuideSheet';
import { ThreadTip } from './ThreadTip';

const SUBTITLES: Record<Regime, string> = {
  open: 'Сохрани замеры и добавь 2 фото. Эти данные используются в анализе тела.',
  baselineToComplete: 'План уже начался, но стартовые обхваты ещё не заполнены. Добавь их один раз.',
  baselineFixed: 'Это стартовая точка текущего плана. Она не меняется до сброса плана.',
};

const SIDES = [
  ['front', 'Фото спереди'],
  ['side', 'Фото сбоку'],
] as const;

/** What was typed and picked is one member's, so the form starts afresh when the phone changes hands. */
export function BodyInputScreen() {
  return <MembersForm key={useMemberTurn()} />;
}

function MembersForm() {
  const [form] = useState(() => createBodyInput(() => router.navigate('/plan')));
  const state = useSyncExternalStore(form.subscribe, form.get);
  const [guide, setGuide] = useState<Guide | null>(null);
  const isShort = useShortScreen();
  // Not on focus: the return from the gallery must find the form as it was left.
  useEffect(() => void form.load(), [form]);

  const hero = <BodyMeasurementsHero values={state.texts} />;
  return (
    <Screen
      title="Замеры тела"
      onBack={() => goBack('/profile')}
      backLabel="Назад к параметрам тела"
      footer={
        !state.isLoading && (
          <Button
            label={state.isSaving ? 'Сохраняем…' : 'Сохранить замеры'}
            busy={state.isSaving}
            disabled={state.regime === 'baselineFixed'}
            onPress={form.saveMeasurements}
          />
        )
      }
    >
      {state.isLoading ? (
        <Loading text="Загрузка замеров…" />
      ) : (
        <>
          {!isShort && hero}
          <AppText variant="small" tone="soft">
            {SUBTITLES[state.regime]}
          </AppText>
          <BaselineNotice regime={state.regime} />
          <Card title="Замеры">
            <BodyMeasurementFields
              values={state.texts}
              editable={state.measurementEditable}
              onChange={form.edit}
              onGuide={() => setGuide('measuring')}
              onDone={form.saveMeasurements}
            />
            <ThreadTip />
          </Card>
          {isShort && hero}
          <HowToTakePhotos onGuide={setGuide} />
          <PhotosForAnalysis form={form} state={state} />
        </>
      )}
      <GuideSheet guide={guide} onClose={() => setGuide(null)} />
    </Screen>
  );
}

export function BodyMeasurementsHero({ values }: { values: Record<Girth, string> }) {
  return <BodyIllustration values={values} />;
}

function BaselineNotice({ regime }: { regime: Regime }) {
  if (regime === 'open') return null;
  if (regime === 'baselineToComplete') {
    return (
      <Notice
        icon="tape-measure"
        title="Добавьте стартовые замеры"
        text="Заполните пустые поля. Уже зафиксированные значения изменить нельзя."
      />
    );
  }
  return (
    <Card>
      <ListRow
        icon="lock-check-outline"
        title="Стартовые данные зафиксированы"
        subtitle="Нажми, чтобы внести новые замеры в «Прогрессе»."
        onPress={() => router.navigate('/progress')}
      />
    </Card>
  );
}

function HowToTakePhotos({ onGuide }: { onGuide: (guide: Guide) => void }) {
  return (
    <Card>
      <View style={styles.heading}>
        <AppText variant="subheading" role="heading" aria-level={2} style={styles.title}>
          Как сделать фото
        </AppText>
        <IconButton
          icon="help-circle-outline"
          label="Какое фото лучше подойдёт"
          onPress={() => onGuide('photoHelp')}
        />
      </View>
      <PhotoPair>
        {SIDES.map(([side, title]) => (
          <PhotoCard
            key={side}
            title={title}
            aria-label={`Пример: ${title.toLowerCase()}`}
            onPress={() => onGuide(side)}
          >
            <PhotoGuide side={side} />
          </PhotoCard>
        ))}
      </PhotoPair>
    </Card>
  );
}

function PhotosForAnalysis({ form, state }: { form: BodyInput; state: BodyInputState }) {
  const { photos, regime, isSending, canSend } = state;
  return (
    <Card title="Фото для анализа">
      <PhotoPair>
        {SIDES.map(([side, title]) => (
          <PhotoCard
            key={side}
            title={title}
            aria-label={photos[side] ? `${title}: выбрано` : title}
            photo={photos[side]}
            disabled={regime !== 'open'}
            onPress={() => form.pickImage(side)}
          >
            <View style={styles.empty}>
              <Icon name="camera-plus-outline" size={32} tone="accentSoft" />
            </View>
          </PhotoCard>
        ))}
      </PhotoPair>
      <Button
        variant="secondary"
        label={isSending ? 'Отправляем…' : 'Отправить на анализ'}
        busy={isSending}
        disabled={!canSend}
        onPress={form.uploadForAnalysis}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  title: { flex: 1 },
  empty: {
    alignItems: 'center',
    justifyContent: 'center',
    aspectRatio: 2 / 3,
    backgroundColor: surfaces.control,
  },
});
