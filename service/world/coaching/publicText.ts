/** Enough to meet the refusal; a real list is longer. */
const RUDE = /(^|[^а-яё])(дурак|идиот|кретин|козёл|козел)/i;

export const hasRudeWords = (...texts: string[]) => RUDE.test(texts.join(' '));
