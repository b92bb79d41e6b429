/** Reloads after a change that stands whether they succeed or not. The next focus load catches up. */
import { errorFields, log } from '@/lib/log';
import type { EditorCore } from '../state/editorCore';

export function carryOn(error: unknown): null {
  log.debug('The editor goes on with what it has', errorFields(error));
  return null;
}

export const reloadPlan = (editor: EditorCore) => editor.loadPlanDay({ forceFresh: true }).catch(carryOn);

export async function reloadLogAndPlan(editor: EditorCore) {
  await editor.reloadDayLog().catch(carryOn);
  return reloadPlan(editor);
}
