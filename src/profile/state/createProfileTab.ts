import { createEmailAccess } from './createEmailAccess';
import { createFormStore } from './createFormStore';
import { createSaving } from './createSaving';
import { createSystemActions } from './createSystemActions';
import type { TabView } from './tabView';

export function createProfileTab(view: TabView) {
  const forms = createFormStore();
  const access = createEmailAccess(forms, view);
  const saving = createSaving(forms, view, access.promptEmailConfirmation);

  function loadProfileTab(failureLine?: string): Promise<void> {
    access.leaveChange();
    return forms.load(failureLine);
  }

  return { forms, access, saving, system: createSystemActions(forms), loadProfileTab };
}
