/*
 * Lays out a calendar sheet: the fields in the body, the failure notice and the save button in the
 * footer. The texts and flags come from the parent, and the time field beside it corrects what is
 * typed before reporting it.
 */
import type { ReactNode } from 'react';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { Body } from '@/ui/Body';
import { Notice } from '@/ui/Notice';
import { typedTime } from './bookingTime';

interface SheetFormProps {
  /** Why nothing was saved, or can be. */
  notice: string;
  saveLabel: string;
  saving: boolean;
  disabled: boolean;
  onSave: () => void;
  children: ReactNode;
}

/** The content of a sheet that saves what was entered in it. */
export const SheetForm = ({ notice, saveLabel, saving, disabled, onSave, children }: SheetFormProps) => (
  <Body
    bottomInset={0}
    footer={
      <>
        {!!notice && <Notice kind="error" text={notice} />}
        <EditorAction
          variant="primary"
          label={saving ? 'Сохраняем…' : saveLabel}
          busy={saving}
          disabled={disabled}
          onPress={onSave}
        />
      </>
    }
  >
    {children}
  </Body>
);

interface TimeInputProps {
  label: string;
  value: string;
  disabled: boolean;
  onChange: (time: string) => void;
}

/**
 * `onChange` is taken out before the spread, so the raw handler can't replace the one that runs
 * `typedTime`. Five characters are just enough for "13:00".
 */
export const TimeInput = ({ onChange, ...input }: TimeInputProps) => (
  <EditorInput numeric maxLength={5} onChange={(text) => onChange(typedTime(text))} {...input} />
);
