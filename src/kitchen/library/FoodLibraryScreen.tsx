/*
 * Opens the kitchen at the address in the route and draws the tab that its store names.
 */
import { useState } from 'react';
import type { Address } from '@/lib/addressValues';
import type { FoodLibraryRouteParams } from '@/lib/plan/planRouteParams';
import { useOnFocus } from '@/ui/useOnFocus';
import { SoupsTab } from '../soup/SoupsTab';
import { useStore } from '../useStore';
import { createKitchen } from './createKitchen';
import { FoodsTab } from './FoodsTab';
import { type LibraryAddress, readLibraryAddress } from './libraryAddress';
import { RecipesTab } from './RecipesTab';

export function FoodLibraryScreen({ route }: { route: Address<FoodLibraryRouteParams> }) {
  const address = readLibraryAddress(route);
  // The key is the address as text: an equal address keeps the kitchen, while a different one
  // mounts a new Library with a fresh kitchen.
  return <Library key={JSON.stringify(address)} address={address} />;
}

function Library({ address }: { address: LibraryAddress }) {
  // Made in the initializer, so renders share one kitchen with its search and form.
  const [kitchen] = useState(() => createKitchen(address));
  const { tab } = useStore(kitchen);
  useOnFocus(kitchen.focus);
  return (
    <>
      {tab === 'foods' && <FoodsTab kitchen={kitchen} />}
      {tab === 'recipes' && <RecipesTab kitchen={kitchen} />}
      {tab === 'soups' && <SoupsTab kitchen={kitchen} />}
    </>
  );
}
