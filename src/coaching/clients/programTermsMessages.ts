/** What a refusal over the trainer programme's terms says, by its code. Any coaching request can meet one. */
export const programTermsMessages: ReadonlyMap<string, string> = new Map([
  ['coaching_program_terms_required', 'Откройте условия программы и подтвердите новую редакцию.'],
  ['coaching_program_terms_changed', 'Редакция условий изменилась. Загрузите и прочитайте её заново.'],
  [
    'coaching_program_terms_not_approved',
    'Реквизиты утверждения ещё не заполнены. Принятие пока недоступно.',
  ],
  ['coaching_program_terms_consent_required', 'Подтвердите условия программы и однократное задание.'],
  [
    'coaching_program_terms_request_conflict',
    'Запрос уже использован для другого подтверждения. Обновите условия.',
  ],
]);
