import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { localToday } from '../localDay';
import { readRecords, readText } from '../read';
import { readHelping } from './confirmedMealEdit';
import { sendMealEdit, settleMealEdit } from './confirmedMealWrites';
import { getNutritionDayLog } from './dayLogClient';

const food = (name: string) =>
  readHelping({ name, grams: 100, per100_override: { kcal: 100, protein: 5, fat: 5, carbs: 9 } });

test('an edit that another sign-in interrupts sends nothing as them, and is mended when its member is back', async () => {
  const service = startService();
  const { user_id: userId } = await signIn(service);
  const meal = { userId, ymd: localToday(), slot: 'lunch' };
  const eaten = async () => readRecords((await getNutritionDayLog(userId, meal.ymd)).items);
  for (const name of ['Рис', 'Треска']) await sendMealEdit({ meal, knownIds: [], add: food(name) });
  const items = await eaten();
  const knownIds = items.map(({ id }) => readText(id));

  const deletion = service.hold('DELETE /nutrition/log/item');
  const remove = { id: knownIds[0]!, helping: readHelping(items[0]) };
  const edit = sendMealEdit({ meal, knownIds, remove, add: food('Гречка') });
  await deletion.arrived;
  await signIn(service, 'family');
  const sentBefore = service.attempts().length;
  deletion.release();
  await expect(edit).rejects.toThrow('другому аккаунту');
  expect(
    service
      .attempts()
      .slice(sentBefore)
      .filter(({ path }) => path.startsWith('/nutrition')),
  ).toEqual([]);

  await signIn(service);
  await settleMealEdit(userId);
  expect((await eaten()).map(({ name }) => name).sort()).toEqual(['Рис', 'Треска']);
});
