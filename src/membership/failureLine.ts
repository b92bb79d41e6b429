/*
 * Puts "Ошибка: " before the text that failureText gives.
 */
import { failureText } from '@/lib/failureText';

export const failureLine = (error: unknown) => `Ошибка: ${failureText(error, 'сервис временно недоступен.')}`;
