/*
 * Ties one plan editor to a screen: it is opened with the component, focused and blurred with the
 * route, and read through its subscription. A route with other content gets a new editor.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { sameInputs } from '@/lib/memoize';
import { createAutoPlanEditor } from './state/createAutoPlanEditor';
import type { EditorRoute } from './state/editorState';

/**
 * Names and values in one flat list, arrays included, so a rebuilt route object with equal content
 * keeps its editor.
 */
const textsOf = (route: EditorRoute) => Object.entries(route).flat(2);

export function useAutoPlan(route: EditorRoute) {
  const [held, hold] = useState(() => ({ route, editor: createAutoPlanEditor(route) }));
  // A link may hand another meal to the screen that is already open.
  if (!sameInputs(textsOf(route), textsOf(held.route))) hold({ route, editor: createAutoPlanEditor(route) });

  const { editor } = held;
  // What open returns is the effect's cleanup, and it runs for the old editor when a new one takes
  // over.
  useEffect(() => editor.open(), [editor]);
  useFocusEffect(
    useCallback(() => {
      editor.focus();
      return editor.blur;
    }, [editor]),
  );
  return { state: useSyncExternalStore(editor.subscribe, editor.get), actions: editor.actions };
}
