import { useEffect, useState, useSyncExternalStore } from 'react';
import { coachingViews, type CoachingViewPreference } from './viewPreference';

/** One choice for all coached surfaces. */
export function useCoachingView(userId: string) {
  const selected = useSyncExternalStore(coachingViews.subscribe, () => coachingViews.get(userId));
  const [failure, setFailure] = useState({ userId: '', text: '' });

  useEffect(() => {
    let isCurrent = true;
    coachingViews.load(userId).catch(() => {
      if (isCurrent) setFailure({ userId, text: 'Не удалось прочитать сохранённый режим.' });
    });
    return () => {
      isCurrent = false;
      setFailure({ userId: '', text: '' });
    };
  }, [userId]);

  function select(view: CoachingViewPreference) {
    setFailure({ userId, text: '' });
    coachingViews
      .select(userId, view)
      .catch(() => setFailure({ userId, text: 'Режим выбран, но не сохранён на устройстве.' }));
  }

  return { selected, select, error: failure.userId === userId ? failure.text : '' };
}
