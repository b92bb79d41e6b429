import { coachingFinance, coachingNutrition } from '../transport/coachingClients';
import { commandQueue } from './commandQueue';

/** One for all days and meals. */
export const foodQueue = commandQueue('food.v1', coachingNutrition.save);
export const researchQueue = commandQueue('research.v1', coachingFinance.submit);
export const bankQueue = commandQueue('bank.v1', coachingFinance.saveBank);
export const returnQueue = commandQueue('return.v1', coachingFinance.requestReturn);
