/** The cooperative's own facts. Every value is invented and must be replaced before a release. */
export const COOPERATIVE = {
  /** Also the recipient of payments. */
  shortName: 'ПК «Образец»',
  legalName: 'Потребительский кооператив «Образец»',
  legalAddress: 'Россия, 000000, Примерная область, г. Примерск, ул. Образцовая, д. 1',
  inn: '0000000000',
  ogrn: '0000000000000',
  bank: {
    name: 'АО «Банк-образец»',
    bik: '000000000',
    account: '40703810000000000000',
    correspondentAccount: '30101810000000000000',
  },
  supportEmail: 'support@velmolab.example',
  channelUrl: 'https://telegram.example/velmolab',
  feedbackBot: { url: 'https://telegram.example/velmolab_example_bot', handle: '@velmolab_example_bot' },
} as const;
