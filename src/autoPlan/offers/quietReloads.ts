/** Reloads after a change that stands whether they succeed or not. The next focus load catches up. */
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';

export const reloadPlan = (editor: EditorCore) => editor.loadPlanDay({ forceFresh: true }).catch(carryOn);

export async function reloadLogAndPlan(editor: EditorCore) {
  await editor.reloadDayLog().catch(carryOn);
  return reloadPlan(editor);
}
