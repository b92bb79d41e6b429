/** The screen's code and the stored foods that it opens with, so that its first frame has them. */
export async function loadFoodLibrary() {
  const library = await import('./library/FoodLibraryScreen');
  await library.recallOwnFoods();
  return library;
}
