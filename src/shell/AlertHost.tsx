import { useState, useSyncExternalStore } from 'react';
import { type Alert, type AlertButton, alerts } from '@/platform/alerts';
import { Button, type ButtonVariant } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Dialog } from '@/ui/Dialog';

/** Draws the alert whose turn it is. Mounted once, beside the routes. */
export function AlertHost() {
  const alert = useSyncExternalStore(alerts.subscribe, alerts.current);
  // The app's first drawing does without it. From the first alert on it stays, for its way out.
  const [isNeeded, setNeeded] = useState(false);
  if (alert && !isNeeded) setNeeded(true);
  if (!isNeeded) return null;
  return (
    <Dialog
      open={alert !== null}
      turn={alert?.id}
      title={alert?.title ?? ''}
      message={alert?.message}
      footer={alert && <Answers alert={alert} />}
      onClose={() => alert && alerts.dismiss(alert)}
    />
  );
}

function Answers({ alert }: { alert: Alert }) {
  const buttons = alert.buttons.map((button, index) => (
    <Button
      key={index}
      label={button.text}
      variant={variantOf(button, alert)}
      onPress={() => alerts.answer(alert, button)}
    />
  ));
  return buttons.length === 2 ? <ButtonRow>{buttons}</ButtonRow> : buttons;
}

/** Of several plain answers only the last is filled, so that one stands out. */
function variantOf(button: AlertButton, { buttons }: Alert): ButtonVariant {
  if (button.style === 'destructive') return 'danger';
  return button === buttons.findLast(({ style = 'default' }) => style === 'default')
    ? 'primary'
    : 'secondary';
}
