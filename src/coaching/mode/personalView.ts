import { createContext, use } from 'react';

/** Whether a coached member is looking at their own screen rather than the trainer's. */
export const PersonalViewContext = createContext(false);

export const usePersonalView = () => use(PersonalViewContext);
