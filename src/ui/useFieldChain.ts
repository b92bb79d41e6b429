import { useState } from 'react';
import type { TextInput } from 'react-native';
import type { TextFieldProps } from './TextField';

/**
 * Joins a form's fields in the order of `names`: `<TextField {...field('name')} />`. The keyboard's key leads to the
 * next field that is on the screen; on the last of them it says "done" and calls `onDone`.
 * `field.focus('name')` puts the cursor into one.
 */
export function useFieldChain<Name extends string>(names: readonly Name[], onDone: () => void) {
  const [inputs] = useState(() => new Map<Name, TextInput | null>());

  function field(name: Name) {
    const later = names.slice(names.indexOf(name) + 1);
    const isLast = later.length === 0;
    return {
      ref: (input) => void inputs.set(name, input),
      enterKeyHint: isLast ? 'done' : 'next',
      // Between two fields the keyboard stays up.
      submitBehavior: isLast ? 'blurAndSubmit' : 'submit',
      onSubmitEditing() {
        const next = later.map((other) => inputs.get(other)).find(Boolean);
        if (next) next.focus();
        else onDone();
      },
    } satisfies Partial<TextFieldProps>;
  }

  return Object.assign(field, { focus: (name: Name) => inputs.get(name)?.focus() });
}
