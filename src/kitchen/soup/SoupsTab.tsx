/*
 * Shows the soups tab: a searchable list, the card of the soup week above its rows or within the
 * same frame, and the question before a soup is put into the week. A row's button calls
 * `requestSoupForWeek`, the dialog opens on the store's pending id, and its confirmation calls
 * `confirmSoupForWeek`. Card, rows and dialog all read the same `soupWeek` store, so they agree on
 * the selection, the lock and the busy state without passing anything between them.
 */
import { matching } from '@/lib/searchText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Dialog } from '@/ui/Dialog';
import { EmptyState } from '@/ui/EmptyState';
import { AppText } from '@/ui/AppText';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { surfaces } from '@/ui/theme';
import { CopyButton } from '../library/CopyButton';
import type { Kitchen } from '../library/createKitchen';
import { entriesOf, kitchenLists } from '../library/kitchenLists';
import { LibraryFrame } from '../library/LibraryFrame';
import { fmt } from '../library/libraryText';
import { openSystemRecipe } from '../library/recipeLinks';
import { recipeTitle } from '../recipes/recipeWords';
import { useStore } from '../useStore';
import type { SoupWeek } from './createSoupWeek';
import { locksWeek, type SoupModeRecipe } from './soupModeClient';
import { SoupWeekCard } from './SoupWeekCard';

/**
 * Days shown for a soup whose storage time is missing. It is applied with `||`, so a stored 0 is
 * shown as 2 as well.
 */
const USUAL_STORAGE_DAYS = 2;

export function SoupsTab({ kitchen }: { kitchen: Kitchen }) {
  const { query } = useStore(kitchen);
  const soups = useStore(kitchenLists.soups);
  // Searches the title as it is displayed, which can differ from the one the service sent, and
  // also the family and id codes.
  const found = matching(entriesOf(soups), query, (soup) => [recipeTitle(soup), soup.family, soup.id]);
  // The dialog gets the whole list and not `found`, so that a search text can't hide the soup that
  // is being asked about.
  return (
    <>
      <LibraryFrame
        kitchen={kitchen}
        sources={[soups]}
        loadingText="Загружаю супы..."
        about="Супы хранятся здесь. Выбери блюдо и включи его в текущую неделю: состав недели и закупка остаются под контролем сервера."
        searchPlaceholder="Поиск супа: борщ, куриный, рыбный..."
        rows={found.map((soup) => (
          <SoupRow key={soup.id} soup={soup} kitchen={kitchen} />
        ))}
        empty={
          <EmptyState
            icon="pot-steam-outline"
            title="Супы не найдены"
            text="Попробуй другой запрос или проверь каталог рецептов."
          />
        }
      >
        <SoupWeekCard week={kitchen.soupWeek} />
      </LibraryFrame>
      <SoupQuestion week={kitchen.soupWeek} soups={entriesOf(soups)} />
    </>
  );
}

function SoupRow({ soup, kitchen }: { soup: SoupModeRecipe; kitchen: Kitchen }) {
  const week = kitchen.soupWeek;
  const { selectedSoupId, soupApplication, soupBusy, userId, weightKg } = useStore(week);
  const soupWeekLocked = locksWeek(soupApplication);
  // A soup can be put into a week only when the week, the member and a weight above 0 are known;
  // otherwise the calendar button is disabled, while opening and copying still work.
  const soupWeekUsable = !!week.weekKey && !!userId && weightKg > 0;
  const isSelected = soup.id === selectedSoupId;
  // Selected alone means that this soup is marked for the week; only together with the lock is it
  // shown as included, with the lock icon and the other label.
  const isServed = isSelected && soupWeekLocked;
  const title = recipeTitle(soup, 'Суп');
  const origin = soup.isOwn ? 'Мой суп' : 'Каталог';
  const openIcon = isSelected ? 'calendar-check-outline' : 'calendar-plus-outline';
  // While a request runs, the calendar buttons of all rows are disabled but only the selected one
  // shows as busy. The lock disables them all too, since a week takes no second choice.
  return (
    <ListRow
      icon="pot-steam-outline"
      iconTone={isSelected ? 'success' : 'accent'}
      title={title}
      subtitle={`${origin} · ${fmt(soup.servings)}\u00a0порц. · хранение\u00a0${fmt(soup.storageDays || USUAL_STORAGE_DAYS)}\u00a0дн.`}
      onPress={() => openSystemRecipe(soup)}
      actions={
        <>
          <IconButton
            icon={isServed ? 'lock-outline' : openIcon}
            tone={isSelected ? 'success' : 'warning'}
            label={`${isServed ? 'Включён в неделю' : 'Включить в неделю'}: ${title}`}
            busy={soupBusy && isSelected}
            disabled={soupBusy || soupWeekLocked || !soupWeekUsable}
            style={isSelected && { backgroundColor: surfaces.success, opacity: 1 }}
            onPress={() => week.requestSoupForWeek(soup.id)}
          />
          <CopyButton entry={soup} kitchen={kitchen} />
        </>
      }
    />
  );
}

/**
 * The two ids have different jobs: `pendingSoupId` decides whether the dialog is open, and
 * `selectedSoupId` which soup it names.
 */
function SoupQuestion({ week, soups }: { week: SoupWeek; soups: SoupModeRecipe[] }) {
  const { pendingSoupId, soupBusy, selectedSoupId, mealsPerWeek } = useStore(week);
  // Undefined when the list has no such soup; the dialog then leaves out the line with title and
  // portions but can still be answered.
  const soup = soups.find(({ id }) => id === selectedSoupId);
  // `cancel` and `confirmSoupForWeek` are passed as bare functions, so they must not rely on
  // `this`.
  return (
    <Dialog
      open={pendingSoupId !== ''}
      icon="pot-steam-outline"
      title="Включить суп в неделю?"
      message="После подтверждения выбор для этой недели нельзя изменить. Планируй суп заранее: порции и рецепт лучше проверить до добавления."
      onClose={week.cancel}
      footer={
        <ButtonRow>
          <Button variant="secondary" label="Отмена" disabled={soupBusy} onPress={week.cancel} />
          <Button
            label={soupBusy ? 'Включаю...' : 'Включить'}
            busy={soupBusy}
            onPress={week.confirmSoupForWeek}
          />
        </ButtonRow>
      }
    >
      {soup && (
        <AppText variant="bodyStrong" tone="accent">
          {`${recipeTitle(soup, 'Суп')} · ${mealsPerWeek}\u00a0порц.`}
        </AppText>
      )}
    </Dialog>
  );
}
