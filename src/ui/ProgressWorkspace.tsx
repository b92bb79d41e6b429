import { createContext, type ReactNode, use, useDeferredValue, useState } from 'react';
import type { BodyProps } from './Body';
import { ProfileSidePanel } from './ProfileSidePanel';

interface ProgressPanels {
  /** The name of the one open panel. */
  active: string | null;
  open: (name: string | null) => void;
}

const Panels = createContext<ProgressPanels>({ active: null, open: () => {} });

/** Joins a group of `ProgressPanel`s to the tiles that open them. */
export function ProgressWorkspace({ children }: { children: ReactNode }) {
  const [active, open] = useState<string | null>(null);
  return <Panels value={{ active, open }}>{children}</Panels>;
}

export const useProgressPanels = () => use(Panels);

/** May stand anywhere in its workspace. It exists only while it is on the screen: a page can have many. */
export function ProgressPanel({ name, children, ...panel }: BodyProps & { name: string; title: string }) {
  const { active, open } = useProgressPanels();
  const isOpen = active === name;
  const [isPresent, setPresent] = useState(isOpen);
  if (isOpen && !isPresent) setPresent(true);
  if (!isPresent) return null;
  return (
    <ProfileSidePanel
      open={isOpen}
      eyebrow="ПРОГРЕСС"
      onClose={() => open(null)}
      onClosed={() => setPresent(false)}
      {...panel}
    >
      <Unhurried>{children}</Unhurried>
    </ProfileSidePanel>
  );
}

/** The panel begins to move first, and has its content a moment later. */
const Unhurried = ({ children }: { children: ReactNode }) => useDeferredValue(true, false) && children;
