const METRICS = new Map([
  ['protein_eq_g', 'Белок-экв'],
  ['carb_eq_g', 'Углеводы-экв'],
  ['creatine_eq_g', 'Креатин-экв'],
  ['kcal_eq', 'Энергия'],
]);

/** What a quota counts. One that the app doesn't know keeps the service's name. */
export const getMetricLabel = (metric: string) => METRICS.get(metric) ?? metric;
