import { useNavigation } from 'expo-router';
import { useRef, useState } from 'react';
import { refusalText } from '@/lib/failureText';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import type { SupplyPickerOpenParams } from '@/supply/item/openParams';
import { type PickedDelivery, returnToItem } from './returnToItem';

interface PickupChoice<Point> {
  params: SupplyPickerOpenParams;
  /** Saves the point and says what the item gets. If it fails, the member is told and stays. */
  pick: (point: Point) => Promise<PickedDelivery>;
  failure: { title: string; text: string };
}

/** For the button that takes a point back to the item. A second press changes nothing. */
export function usePickupChoice<Point>({ params, pick, failure }: PickupChoice<Point>) {
  const navigation = useNavigation();
  const isTaken = useRef(false);
  const [choosing, setChoosing] = useState(false);

  async function choosePoint(point: Point) {
    if (isTaken.current) return;
    isTaken.current = true;
    setChoosing(true);
    const isSameMember = watchMember();
    // Whoever did not wait stays where they went.
    const isWaiting = () => isSameMember() && navigation.isFocused();
    try {
      const picked = await pick(point);
      if (isWaiting()) return returnToItem(params, picked);
    } catch (error) {
      if (isWaiting()) alerts.show(failure.title, refusalText(error, failure.text));
    }
    isTaken.current = false;
    setChoosing(false);
  }

  return { choosing, choosePoint };
}
