import { foodById } from '../foods/foods';
import { sentPer100Schema } from '../ownFoods';
import type { RecipeBody } from './recipes';

type Entry = Omit<RecipeBody, 'ingredients' | 'tags'> & {
  recipe_id: string;
  /** Grams as bought, by food. */
  foods: Record<string, number>;
};

const SOUP = { cooking_method: 'soup', recipe_family: 'soup', base_servings: 6, estimated_yield_factor: 0.9 };

const ENTRIES: Entry[] = [
  {
    ...SOUP,
    recipe_id: 'borscht_classic',
    title: 'Борщ классический',
    recipe_family: 'borscht',
    short_description: 'Густой борщ на говядине. На второй день он вкуснее.',
    foods: {
      water: 1000,
      beef_raw: 400,
      beet_raw: 250,
      cabbage: 250,
      potato_raw: 250,
      carrot: 80,
      tomato_paste: 40,
    },
    cooking_steps: [
      'Залей говядину холодной водой и вари час, снимая пену.',
      'Натри свёклу и морковь, потуши их 15 минут с томатной пастой.',
      'Положи в бульон картофель, через пять минут — капусту.',
      'Добавь тушёные овощи и нарезанное мясо, вари ещё 10 минут.',
      'Посоли и дай постоять полчаса под крышкой.',
    ],
    serving_tips: ['Сметану клади в тарелку, а не в кастрюлю.'],
    nutrition_tips: ['С ломтиком хлеба это полный обед.'],
  },
  {
    ...SOUP,
    recipe_id: 'chicken_rice_soup',
    title: 'Куриный суп с рисом',
    foods: { water: 1400, chicken_breast_raw: 450, rice_dry: 110, carrot: 120, onion: 80 },
    cooking_steps: ['Вари курицу 25 минут и нарежь.', 'Добавь рис и овощи, вари 15 минут, верни мясо.'],
  },
  {
    ...SOUP,
    recipe_id: 'lentil_tomato_soup',
    title: 'Томатный суп с чечевицей',
    foods: { water: 1300, red_lentils_dry: 260, tomato_sauce: 400, onion: 100, olive_oil: 20 },
    cooking_steps: ['Обжарь лук в масле.', 'Добавь чечевицу, томаты и воду, вари 20 минут.'],
  },
  {
    ...SOUP,
    recipe_id: 'fish_potato_soup',
    title: 'Рыбный суп с картофелем',
    foods: { water: 1200, pink_salmon_raw: 450, potato_raw: 400, carrot: 100, dill: 15 },
    cooking_steps: ['Вари овощи 15 минут.', 'Положи рыбу, через 8 минут сними с огня и посыпь укропом.'],
  },
  {
    ...SOUP,
    recipe_id: 'pea_turkey_soup',
    title: 'Гороховый суп с индейкой',
    foods: { water: 1500, turkey_thigh_raw: 400, peas_dry: 220, carrot: 100, onion: 80 },
    cooking_steps: ['Замочи горох на ночь.', 'Вари его с индейкой час, за 15 минут до конца добавь овощи.'],
  },
  {
    recipe_id: 'meat_potato_mushroom_stew',
    title: 'Картошка с мясом и грибами',
    recipe_family: 'stew',
    cooking_method: 'stew',
    base_servings: 4,
    estimated_yield_factor: 0.85,
    foods: { pork_fillet_raw: 500, potato_raw: 700, mushrooms_raw: 300, onion: 100, sunflower_oil: 20 },
    cooking_steps: ['Подрумянь мясо с луком и грибами.', 'Добавь картофель и туши 35 минут под крышкой.'],
  },
  {
    recipe_id: 'julienne_chicken_mushroom',
    title: 'Жульен с курицей и грибами',
    recipe_family: 'julienne',
    cooking_method: 'casserole',
    base_servings: 4,
    estimated_yield_factor: 0.75,
    foods: { chicken_breast_raw: 450, mushrooms_raw: 350, cream_10: 200, cheese_russian: 80 },
    cooking_steps: ['Обжарь курицу с грибами, влей сливки.', 'Посыпь сыром и запекай 15 минут при 190 °C.'],
  },
  {
    recipe_id: 'pilaf_chicken_or_beef',
    title: 'Плов с мясом',
    recipe_family: 'pilaf',
    cooking_method: 'stew',
    base_servings: 5,
    estimated_yield_factor: 0.85,
    foods: { beef_raw: 500, rice_dry: 320, water: 600, carrot: 300, onion: 120, sunflower_oil: 40 },
    cooking_steps: ['Обжарь мясо с овощами и туши 40 минут.', 'Всыпь рис, залей водой и томи 25 минут.'],
  },
  {
    recipe_id: 'fish_potato_bake',
    title: 'Рыба с картофелем в духовке',
    recipe_family: 'bake',
    cooking_method: 'bake',
    base_servings: 3,
    estimated_yield_factor: 0.8,
    foods: { cod_raw: 550, potato_raw: 600, olive_oil: 20, lemon: 30 },
    cooking_steps: ['Запекай картофель с маслом 20 минут.', 'Положи сверху рыбу с лимоном ещё на 15 минут.'],
  },
  {
    recipe_id: 'vegetable_omelet',
    title: 'Омлет с овощами',
    recipe_family: 'omelet',
    cooking_method: 'skillet',
    base_servings: 2,
    estimated_yield_factor: 0.88,
    foods: { egg_raw: 220, milk_2_5: 100, tomato: 120, bell_pepper: 80 },
    cooking_steps: ['Прогрей овощи на сковороде.', 'Залей яйцами с молоком и держи 6 минут под крышкой.'],
  },
  {
    recipe_id: 'calcium_yogurt_berry_bowl',
    title: 'Йогурт с ягодами',
    recipe_family: 'snack',
    cooking_method: 'no_cook',
    base_servings: 1,
    estimated_yield_factor: 1,
    foods: { greek_yogurt: 200, blueberry: 80, almond: 15 },
  },
];

export const recipeCatalogue = () =>
  ENTRIES.map(({ foods, ...entry }) => ({
    ...entry,
    tags: [],
    ingredients: Object.entries(foods).map(([id, grams]) => {
      const { name, per100 } = foodById(id);
      return { food_id: id, name, grams, per100: sentPer100Schema.parse(per100) };
    }),
  }));
