import type { FormPlace } from '@/coaching/commands/keptForms';

/** Where a form keeps what is typed until the service has confirmed the change that it makes. */
export const directoryForm = (owner: string, path: string, id: string, revision: number): FormPlace => ({
  owner,
  object: `directory${path} ${id}`,
  revision,
});

/** Something new has no id before it is sent, so there is one form for it. */
export const successForm = (owner: string, publicationId: string, revision: number) =>
  directoryForm(owner, '/success', revision ? publicationId : 'new', revision);
