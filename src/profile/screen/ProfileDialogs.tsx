/*
 * Shows the two dialogs of the profile: one introduces it, the other confirms a save and offers
 * places to go next. The first remembers by itself that it was dismissed, while the second is
 * opened and closed by its owner.
 */
import { type Href, router, useIsFocused } from 'expo-router';
import { useState, useSyncExternalStore } from 'react';
import { alerts } from '@/platform/alerts';
import { Button } from '@/ui/Button';
import { Dialog } from '@/ui/Dialog';

/** Shows once while it is mounted, and never over an alert or another screen. */
export function IntroDialog({ due }: { due: boolean }) {
  // Nothing sets it back, so `due` turning true again doesn't reopen the dialog. Lost focus or an
  // alert only hides it: it comes back afterwards if it is still due.
  const [dismissed, setDismissed] = useState(false);
  const focused = useIsFocused();
  const alert = useSyncExternalStore(alerts.subscribe, alerts.current);
  const close = () => setDismissed(true);
  return (
    <Dialog
      open={due && !dismissed && focused && !alert}
      icon="compass-outline"
      title="Соберём профиль по шагам"
      message="Войдите по почте, затем заполните личные данные и настройте цель, питание и тренировки. Каждый раздел открывается в боковой панели. Условия регистрации доступны в разделе «Личные данные и условия»."
      footer={<Button label="Начать" onPress={close} />}
      onClose={close}
    />
  );
}

export function SavedDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  function goOn(to: Href) {
    // Closed before the navigation, so that the dialog isn't still open over the new screen or on
    // the way back.
    onClose();
    router.push(to);
  }
  return (
    <Dialog
      open={open}
      icon="check"
      title="Профиль сохранён"
      message="Изменения сохранены и будут учитываться в питании и тренировочном плане."
      footer={
        <>
          <Button label="Получить персональный план" onPress={() => goOn('/plan')} />
          <Button variant="secondary" label="Нужен протеин?" onPress={() => goOn('/supply')} />
          <Button
            variant="quiet"
            label="Добавить замеры для адаптации AI"
            onPress={() => goOn('/screens/BodyInputScreen')}
          />
        </>
      }
      onClose={onClose}
    />
  );
}
