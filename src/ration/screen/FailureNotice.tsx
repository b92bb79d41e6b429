import type { ComponentProps } from 'react';
import { Notice } from '@/ui/Notice';
import { useLargeText } from '@/ui/useLargeText';
import type { Failure } from '../builder/rationState';

interface FailureNoticeProps {
  failure: Failure;
  action?: ComponentProps<typeof Notice>['action'];
}

/** With large text the plain words alone: it stands in a footer, and must leave the meal some room. */
export function FailureNotice({ failure: { title, text }, action }: FailureNoticeProps) {
  const largeText = useLargeText();
  const words = largeText && title ? { text: title } : { title, text };
  return <Notice kind="error" {...words} action={action} />;
}
