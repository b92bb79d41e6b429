import type { ScrollView, View } from 'react-native';
import { after, type Stop } from '@/lib/watchedStore';
import { reducedMotion } from '@/platform/reducedMotion';

const LOOK_EVERY_MS = 80;
const LAST_ATTEMPT = 4;
const ROOM_ABOVE = 48;

/** Both platforms have it, React Native's types do not. */
type Page = ScrollView & { getInnerViewRef: () => View | null };

/** The form opens at the foot of a meal's card, where the keyboard would cover it. */
export function scrollToNutritionAddPanel(form: View, page: ScrollView, attempt = 0): Stop {
  let stop = after(LOOK_EVERY_MS, () => {
    const content = (page as Page).getInnerViewRef();
    if (!content) return;
    form.measureLayout(
      content,
      (_left, top) => page.scrollTo({ y: Math.max(0, top - ROOM_ABOVE), animated: !reducedMotion.get() }),
      () => {
        if (attempt < LAST_ATTEMPT) stop = scrollToNutritionAddPanel(form, page, attempt + 1);
      },
    );
  });
  return () => stop();
}
