import type { Area } from './frame/route';
import { accountDeletionArea } from './routes/accountDeletion';
import { appVersionArea } from './routes/appVersion';
import { attributionArea } from './routes/attribution';
import { journeyArea } from './routes/journey';
import { noticesArea } from './routes/notices';
import { profileArea } from './routes/profile';
import { pushArea } from './routes/push';
import { signInArea } from './routes/signIn';
import { strengthArea } from './routes/strength';

export const areas: Area[] = [
  signInArea,
  profileArea,
  strengthArea,
  appVersionArea,
  pushArea,
  noticesArea,
  journeyArea,
  attributionArea,
  accountDeletionArea,
];
