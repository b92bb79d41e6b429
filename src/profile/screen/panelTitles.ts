export const panelTitles = {
  account: 'Аккаунт и доступ',
  identity: 'Личные данные и условия',
  goal: 'Моя цель',
  body: 'Параметры тела',
  meals: 'Ритм питания',
  training: 'Тренировки',
  dietary: 'Исключения',
  system: 'Управление данными',
};

export type PanelId = keyof typeof panelTitles;
