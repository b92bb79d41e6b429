/*
 * Zero-based week and day bounds for the request schemas, both ends included.
 */
import { z } from 'zod';
import { LAST_DAY_INDEX } from '../world/plan/planCalendar';

export const LAST_WEEK_INDEX = 520;

export const weekIndexField = z.int().min(0).max(LAST_WEEK_INDEX);
export const dayIndexField = z.int().min(0).max(LAST_DAY_INDEX);
