import { z } from 'zod';

const amount = z.number().nullable();

export const profileSchema = z.object({
  basic: z.strictObject({
    name: z.string().nullable(),
    gender: z.enum(['М', 'Ж']).nullable(),
    age: amount,
    height: amount,
    weight: amount,
  }),
  goal: z.object({
    /** Empty, like the experience, while the member has chosen none. */
    goal: z.enum(['', 'Похудение', 'Рекомпозиция тела', 'Набор массы', 'Поддержание']).nullable(),
    experience: z
      .enum(['', 'Опыта нет', 'Новичок (1–2 года)', 'Средний (3–5 лет)', 'Опытный (5+ лет)'])
      .nullable(),
    returning: z.enum(['none', '2_4w', '1_3m', '3m_plus']).nullable(),
    activity: z.string().nullable(),
    equipment: z.enum(['home_basic', 'gym_basic', 'none']).nullable(),
    /** Day indices of the plan week, not weekdays: "0,2,4". */
    training_days_pref: z.string().nullable(),
  }),
  dietary: z.object({
    lactoseFree: z.boolean(),
    glutenFree: z.boolean(),
    noPork: z.boolean(),
    halal: z.boolean(),
    kosher: z.boolean(),
    vegetarian: z.boolean(),
    allergies: z.array(z.string()),
  }),
  nutrition_preferences: z.object({
    meals_per_day: z.literal([2, 3, 4, 5]),
    eating_window: z.string().nullable(),
  }),
  measurements: z.object({ waist: amount, hips: amount, chest: amount, neck: amount, biceps: amount }),
  consent: z.object({ allowRawPhotos: z.boolean(), allowDatasetUse: z.boolean() }),
});

export type Profile = z.output<typeof profileSchema>;
