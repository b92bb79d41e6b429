import type { Area } from './frame/route';
import { profileArea } from './routes/profile';
import { signInArea } from './routes/signIn';

export const areas: Area[] = [signInArea, profileArea];
