import { StyleSheet, View } from 'react-native';
import { isLocalDay, type LocalDay } from '@/lib/localDay';
import { RationBuilderScreen } from '@/ration/RationBuilderScreen';
import { Appear } from '@/ui/Appear';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { space, surfaces } from '@/ui/theme';
import { useLasting } from '@/ui/useLasting';
import { useToday } from '@/ui/useToday';
import { EditorAction } from '../kit/EditorAction';
import { useCoachedRation } from './useCoachedRation';

/** A check that is over sooner locks the ration unnoticed. */
const UNNOTICED_MS = 300;

/** A coached member's own diary of one day, today's unless the address names another. */
export function CoachedRationScreen({ ymd }: { ymd?: unknown }) {
  const today = useToday();
  const day = ymd === undefined ? today : ymd;
  return isLocalDay(day) ? <CoachedRation day={day} /> : <NoRation text="Некорректная дата." />;
}

function CoachedRation({ day }: { day: LocalDay }) {
  const { cachedMode, context, visible, message, check } = useCoachedRation(day);
  const isLocked = !context?.active;
  const isSlow = useLasting(visible && isLocked, UNNOTICED_MS);
  const status = message || (isSlow && 'Проверяем питание…');

  if (cachedMode !== 'coached') {
    const otherwise =
      cachedMode === 'independent'
        ? 'Сопровождение сейчас не действует. Личное питание сохранено.'
        : isSlow && 'Проверяем режим сопровождения…';
    return <NoRation text={message || otherwise} />;
  }

  return (
    <View style={styles.page}>
      {context && (
        <View
          key={`${context.owner} ${day}`}
          aria-hidden={isLocked}
          style={[styles.page, isLocked && styles.locked]}
        >
          <RationBuilderScreen coached={context} />
        </View>
      )}
      {visible && isLocked && !!status && (
        <Appear style={[styles.status, !context && styles.alone]}>
          <Notice
            kind={message ? 'warning' : 'busy'}
            text={status}
            action={{ label: 'Повторить проверку', onPress: check }}
          />
        </Appear>
      )}
    </View>
  );
}

/** Without a text it is only being found out whether there is a ration. */
function NoRation({ text }: { text: string | false }) {
  return (
    <Screen>
      {!!text && (
        <EmptyState icon="silverware-fork-knife" title={text}>
          <EditorAction label="Вернуться к плану" onPress={() => goBack('/plan')} />
        </EmptyState>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: surfaces.screen },
  locked: { pointerEvents: 'none' },
  // Over the ration's own buttons, which do nothing meanwhile: so nothing moves as it comes and goes.
  status: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    padding: space.sm,
    backgroundColor: surfaces.screen,
  },
  alone: { top: 0, justifyContent: 'center', padding: space.lg },
});
