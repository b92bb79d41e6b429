import { createContext, type ReactNode, use, useState } from 'react';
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

/** May stand anywhere in its workspace. Its content exists only while it is on the screen. */
export function ProgressPanel({ name, ...panel }: BodyProps & { name: string; title: string }) {
  const { active, open } = useProgressPanels();
  return <ProfileSidePanel open={active === name} eyebrow="ПРОГРЕСС" onClose={() => open(null)} {...panel} />;
}
