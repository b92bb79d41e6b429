import { coachingNutrition } from '../transport/coachingClients';
import { commandQueue } from './commandQueue';

/** One for all days and meals. */
export const foodQueue = commandQueue('food.v1', coachingNutrition.save);
