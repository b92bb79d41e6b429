/*
 * Draws one parcel as a card: status, carrier, tracking number, details, delivery history and the
 * service's comment. The larger parts get the whole record and ask the helpers in shipment and
 * shipmentStatus what to show, so the rules for links and statuses stay there. Taps go to
 * tracking, which opens the page or copies the number. Texts that the record lacks are empty, so
 * the parts test for that and show a dash or drop the line.
 */
import { Image } from 'expo-image';
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { cleanPickupTitle } from '@/lib/supply/cleanPickupTitle';
import { readMoment } from '@/lib/moments';
import { formatGrouped } from '@/lib/numbers';
import { resolveSupplyImageUri } from '@/supply/images/supplyImages';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import {
  getCarrierLogoUrl,
  getCarrierName,
  getTrackingNumber,
  getTrackingUrl,
  isOzonCarrier,
  type ShipmentRecord,
} from './shipment';
import {
  formatShipmentStatus,
  getShipmentStatusTone,
  isShipmentPreDispatch,
  type ShipmentTone,
} from './shipmentStatus';
import { copyTrackingNumber, openTracking } from './tracking';

/**
 * The order inside a tuple matters, as StatusBadge takes the colours by position.
 */
const TONES: Record<ShipmentTone, [background: string, border: string, text: string]> = {
  green: ['rgba(52, 199, 89, 0.16)', 'rgba(52, 199, 89, 0.35)', '#86EFAC'],
  blue: ['rgba(59, 130, 246, 0.16)', 'rgba(59, 130, 246, 0.35)', '#93C5FD'],
  amber: ['rgba(245, 158, 11, 0.16)', 'rgba(245, 158, 11, 0.35)', '#FCD34D'],
  red: ['rgba(239, 68, 68, 0.16)', 'rgba(239, 68, 68, 0.35)', '#FCA5A5'],
  neutral: ['rgba(255,255,255,0.08)', 'rgba(255,255,255,0.12)', '#E5E7EB'],
};

/**
 * Keys are in lower case, since the title is lowered before the lookup: 'SBP' gives 'СБП', an
 * unknown title is shown as it came, and an empty one as a dash.
 */
const PAYMENTS = new Map([
  ['card', 'Банковская карта'],
  ['sbp', 'СБП'],
]);

const AWAITS_DISPATCH = 'Ожидает передачи в доставку.';

const formatPaymentTitle = (title: string) => PAYMENTS.get(title.toLowerCase()) ?? (title || '—');

/**
 * Null, zero and negative sums give a dash. The no-break space keeps the rouble sign on the line
 * of its number.
 */
const formatRub = (roubles: number | null) =>
  roubles !== null && roubles > 0 ? `${formatGrouped(roubles, 3)}\u00a0₽` : '—';

function formatMoment(text: string): string {
  const moment = readMoment(text);
  return moment ? `${moment.day}, ${moment.exactTime}` : text || '—';
}

/** Status, carrier and number come first: they are what the page is opened for. */
export const ShipmentCard = memo(function ShipmentCard({ shipment }: { shipment: ShipmentRecord }) {
  const trackingNumber = getTrackingNumber(shipment);
  // Once dispatched_at is set, the note about waiting for dispatch would contradict the history
  // above it. It is matched letter for letter, and other comments still show.
  const isCommentOutdated = !!shipment.dispatched_at && shipment.comment === AWAITS_DISPATCH;
  return (
    <Card>
      <StatusBadge status={shipment.status} />
      <Carrier shipment={shipment} />
      {!!trackingNumber && (
        <View style={styles.tracking}>
          <View style={styles.words}>
            <AppText variant="meta" tone="muted">
              Трек-номер
            </AppText>
            <AppText variant="subheading" selectable>
              {trackingNumber}
            </AppText>
          </View>
          <Button
            variant="secondary"
            compact
            label="Скопировать"
            onPress={() => void copyTrackingNumber(trackingNumber)}
          />
        </View>
      )}
      <Divider />
      <Details shipment={shipment} />
      <Divider />
      <Lines
        title="История доставки"
        lines={[
          `Оплачено: ${formatMoment(shipment.paid_at || shipment.created_at)}`,
          shipment.dispatched_at && `Передано в логистику: ${formatMoment(shipment.dispatched_at)}`,
          shipment.delivered_at && `Вручено: ${formatMoment(shipment.delivered_at)}`,
        ]}
      />
      {!!shipment.comment && !isCommentOutdated && (
        <AppText variant="small" tone="soft">
          {shipment.comment}
        </AppText>
      )}
    </Card>
  );
});

function StatusBadge({ status }: { status: string }) {
  const [backgroundColor, borderColor, color] = TONES[getShipmentStatusTone(status)];
  return (
    <View style={[styles.badge, { backgroundColor, borderColor }]}>
      <AppText variant="smallStrong" color={color}>
        {formatShipmentStatus(status)}
      </AppText>
    </View>
  );
}

/**
 * The block can be pressed even without a link: openTracking then explains in an alert that there
 * is none. The pressed style tells the two cases apart.
 */
function Carrier({ shipment }: { shipment: ShipmentRecord }) {
  const name = getCarrierName(shipment);
  const isOzon = isOzonCarrier(shipment);
  const hasLink = getTrackingUrl(shipment) !== '';
  const { hint, action } = wayToTrack(shipment);
  // A parcel may carry a link of its own before it has a number. The tap opens it, but the words
  // still say that dispatch is awaited, so they stay muted.
  const isLive = hasLink && !awaitsDispatch(shipment);
  return (
    <Tappable
      onPress={() => void openTracking(shipment)}
      style={styles.carrier}
      pressedStyle={hasLink ? styles.lit : styles.still}
    >
      <View style={[styles.logo, isOzon && styles.ozon]}>
        <AppText variant="meta" color={isOzon ? '#fff' : undefined} maxFontSizeMultiplier={1.2}>
          {isOzon ? 'OZON' : getCarrierLogoUrl(shipment) ? 'Лого' : name.slice(0, 2).toUpperCase()}
        </AppText>
      </View>
      <View style={styles.words}>
        <AppText variant="bodyStrong">{name}</AppText>
        <AppText variant="small" tone="muted">
          {hint}
        </AppText>
        <AppText variant="smallStrong" tone={isLive ? 'accent' : 'muted'}>
          {action}
        </AppText>
      </View>
    </Tappable>
  );
}

/**
 * A number ends the wait even if the status still says 'paid'. Without a number, a code such as
 * 'packing' counts as waiting, and 'assembling' does not.
 */
const awaitsDispatch = (shipment: ShipmentRecord) =>
  !getTrackingNumber(shipment) && isShipmentPreDispatch(shipment.status);

/**
 * Waiting for dispatch is tested before the carrier, so an Ozon parcel that is paid and has no
 * number yet shows the 24-hour hint and not the one about the app.
 */
function wayToTrack(shipment: ShipmentRecord) {
  const hasLink = getTrackingUrl(shipment) !== '';
  if (awaitsDispatch(shipment)) {
    return {
      hint: 'В течение 24 часов отправление будет передано в логистику. После передачи здесь появится номер отправления.',
      action: 'Ожидает отправки',
    };
  }
  // With a number, getTrackingUrl has at least the order list to give, so 'Нет ссылки' is left for
  // an Ozon parcel with neither number nor link.
  if (isOzonCarrier(shipment)) {
    return {
      hint: 'Статус доступен в разделе «Ozon Доставка» приложения Ozon.',
      action: hasLink ? 'Открыть Ozon' : 'Нет ссылки',
    };
  }
  return hasLink
    ? { hint: 'Нажмите, чтобы отследить', action: 'Отследить' }
    : { hint: 'Ссылка отслеживания пока недоступна', action: 'Нет ссылки' };
}

function Details({ shipment }: { shipment: ShipmentRecord }) {
  const largeText = useLargeText();
  const { status, flavor_title, participation_volume_text, delivery_eta_text } = shipment;
  // An estimate makes no sense for a cancelled parcel or for one whose delivery is in question.
  const isExpected = delivery_eta_text && !['cancelled', 'canceled', 'delivery_issue'].includes(status);
  // Empty parts are dropped before the join, so no stray bullet is left, and with no parts the
  // whole line goes.
  const pickup = [
    cleanPickupTitle(shipment.pickup_title),
    shipment.pickup_point_type,
    shipment.pickup_address,
  ].filter(Boolean);
  return (
    <View style={styles.lines}>
      <AppText variant="smallStrong">Выбранный вариант участия</AppText>
      <View style={!largeText && styles.choice}>
        <OptionPicture image={shipment.preview_image} flavor={flavor_title} />
        <Lines
          lines={[
            `Источник: ${shipment.item_title || '—'}`,
            `Модуль: ${shipment.program_title || '—'}`,
            `Уровень: ${shipment.tier_title || '—'}`,
            flavor_title && `Вкус: ${flavor_title}`,
            participation_volume_text && `Объём участия: ${participation_volume_text}`,
            `Целевой взнос: ${formatRub(shipment.target_contribution_rub)}`,
          ]}
        />
      </View>
      <Lines
        lines={[
          `Перевозчик: ${shipment.carrier_title || getCarrierName(shipment)}` +
            (isExpected ? ` · ориентировочно ${delivery_eta_text}` : ''),
          pickup.length > 0 && `Получение: ${pickup.join(' • ')}`,
          `Оплата: ${formatPaymentTitle(shipment.payment_title)}`,
          shipment.recipient_full_name && `Получатель: ${shipment.recipient_full_name}`,
          shipment.recipient_phone && `Телефон: ${shipment.recipient_phone}`,
        ]}
      />
    </View>
  );
}

/**
 * Shows the flavour, or 'Без вкуса', in place of the picture when there is no address for it or
 * when loading it fails. The failure is kept in state, as it becomes known after the picture has
 * been drawn.
 */
function OptionPicture({ image, flavor }: { image: string; flavor: string }) {
  const [isMissing, setMissing] = useState(false);
  const uri = resolveSupplyImageUri(image);
  return (
    <View style={styles.picture}>
      {uri && !isMissing ? (
        <Image
          aria-hidden
          source={uri}
          contentFit="contain"
          cachePolicy="memory-disk"
          onError={() => setMissing(true)}
          style={styles.whole}
        />
      ) : (
        <AppText variant="meta" tone="muted" centered>
          {flavor || 'Без вкуса'}
        </AppText>
      )}
    </View>
  );
}

/**
 * Callers write optional lines with &&, which yields an empty string or false when there is
 * nothing to say, and filter(Boolean) drops both. The rest becomes one text with line breaks.
 */
function Lines({ title, lines }: { title?: string; lines: (string | false)[] }) {
  return (
    <View style={[styles.lines, styles.words]}>
      {!!title && <AppText variant="smallStrong">{title}</AppText>}
      <AppText variant="small" tone="soft">
        {lines.filter(Boolean).join('\n')}
      </AppText>
    </View>
  );
}

/**
 * The logo box is a fixed 48 by 48, so the text in it has a cap on font scaling. The style still
 * sets full opacity and no transform, for a carrier block with no page behind it.
 */
const styles = StyleSheet.create({
  badge: {
    alignSelf: 'flex-start',
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.pill,
    borderWidth: 1,
  },
  carrier: {
    flexDirection: 'row',
    justifyContent: 'flex-start',
    gap: space.md,
    borderRadius: radius.control,
  },
  lit: { backgroundColor: surfaces.selected },
  still: { opacity: 1, transform: [] },
  logo: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  ozon: { backgroundColor: '#005BFF' },
  words: { flexShrink: 1, flexGrow: 1 },
  tracking: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.md },
  choice: { flexDirection: 'row', gap: space.md },
  picture: { width: 72, height: 72, justifyContent: 'center' },
  whole: { width: '100%', height: '100%' },
  lines: { gap: space.xs },
});
