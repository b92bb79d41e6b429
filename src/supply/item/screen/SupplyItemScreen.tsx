/*
 * Binds the item store to the page: loading, failure or content in the body, and the submit button
 * in the footer once the content is ready. The position of the conditions travels up from
 * ItemContent into a ref, and the callback given to useSupplyItem scrolls there.
 */
import { useRef } from 'react';
import type { ScrollView } from 'react-native';
import type { Address } from '@/lib/addressValues';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import type { SupplyItemDetail } from '../../records/supplyItemDetail';
import { enrollmentIn } from '../itemView';
import { ItemContent } from './ItemContent';
import { useSupplyItem } from './useSupplyItem';

/** Where the member sets up a participation: what, how much of it, to which pickup point, and how it is paid. */
export function SupplyItemScreen({ address }: { address: Address }) {
  const scroll = useRef<ScrollView>(null);
  // A ref and not state: layout writes it and only the scroll reads it, so a change needs no
  // redraw. It is 0 until the panel has been laid out.
  const conditionsTop = useRef(0);
  // Stops a little above the conditions: with a top of 900 and a gap of 16 it would scroll to 884.
  // Math.max keeps the target from going negative near the top.
  const { item, state } = useSupplyItem(address, () =>
    // The list of what is missing is drawn first.
    requestAnimationFrame(() =>
      scroll.current?.scrollTo({ y: Math.max(0, conditionsTop.current - space.lg), animated: true }),
    ),
  );
  const { content, submitting, tariffs, carrier } = state;
  const { buttonLabel, tierSelected, stockAvailable, deliveryAvailable } = enrollmentIn(state);
  // Only the carrier in use counts; a failed tariff of the other one doesn't affect the footer.
  const isPriceMissing = tariffs[carrier].kind === 'failed';
  // Decides the look of the button only. It stays pressable unless a submit is running.
  const canBeOrdered = stockAvailable && deliveryAvailable && !isPriceMissing;
  // TypeScript narrows `content` through this constant, which is why content.detail can be read
  // below. That works only while both are const.
  const isReady = content.kind === 'ready';

  return (
    <Screen
      title={isReady ? content.detail.item.title : 'Вариант участия'}
      subtitle={isReady ? subtitleOf(content.detail) : undefined}
      onBack={() => goBack('/supply')}
      scrollRef={scroll}
      footer={
        isReady && (
          <>
            {isPriceMissing && (
              <RefreshFailureLine text="Не удалось рассчитать доставку." onRetry={item.reload} />
            )}
            <Button
              // A level that can't be ordered has nothing to invite to; a press still says what is missing.
              variant={tierSelected && !canBeOrdered ? 'secondary' : 'primary'}
              label={buttonLabel}
              accessibilityHint="Проверит все обязательные пункты перед подключением"
              disabled={submitting}
              onPress={item.submit}
            />
          </>
        )
      }
    >
      {content.kind === 'loading' && <Loading text="Загрузка варианта участия…" />}
      {content.kind === 'failed' && (
        <LoadFailure title="Не удалось открыть вариант" text={content.text} onRetry={item.reload} />
      )}
      {isReady && (
        <ItemContent
          item={item}
          state={state}
          detail={content.detail}
          onConditionsLayout={(top) => {
            conditionsTop.current = top;
          }}
        />
      )}
    </Screen>
  );
}

function subtitleOf({ item, program: { period_days } }: SupplyItemDetail): string {
  // A period of 30 with the subtitle 'Шоколад' gives '30 дней · Шоколад'. A null period or an
  // empty subtitle is filtered out together with its separator, and with neither the result is an
  // empty string.
  return [period_days !== null && `${period_days} дней`, item.subtitle].filter(Boolean).join(' · ');
}
