import { useState } from 'react';

/** For what has to stay open while the panel around it is closed. */
export function useGate() {
  const [open, setOpen] = useState(false);
  return { open, toggle: () => setOpen(!open) };
}
