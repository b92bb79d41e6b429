import { useRef } from 'react';
import type { ScrollView, TextInput } from 'react-native';
import { alerts } from '@/platform/alerts';
import { LEAVE_MS } from '@/ui/motion';
import type { SignInField } from './useEmailSignIn';

/** An alert keeps the focus, and with it the keyboard, until it has faded. */
const AFTER_ALERT_MS = 2 * LEAVE_MS;

/** On a busy phone it fades later, and takes the focus back. */
const ATTEMPTS = 4;

export function useFieldFocus() {
  const emailRef = useRef<TextInput>(null);
  const codeRef = useRef<TextInput>(null);
  const scrollRef = useRef<ScrollView>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  function focusAfterAlert(field: SignInField | null, attempts = ATTEMPTS) {
    clearTimeout(timer.current);
    if (!field) return;
    timer.current = setTimeout(() => {
      const hasMovedOn = alerts.current() || emailRef.current?.isFocused() || codeRef.current?.isFocused();
      if (hasMovedOn) return;
      (field === 'email' ? emailRef : codeRef).current?.focus();
      if (attempts > 1) focusAfterAlert(field, attempts - 1);
    }, AFTER_ALERT_MS);
  }

  /** For when the keyboard leaves too little room for the whole form. The last field is the one being asked for. */
  function showLastField() {
    const isCorrectingEmail = codeRef.current && emailRef.current?.isFocused();
    if (!isCorrectingEmail) scrollRef.current?.scrollToEnd({ animated: false });
  }

  return { emailRef, codeRef, scrollRef, focusAfterAlert, showLastField };
}
