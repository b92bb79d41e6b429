import { useNavigation } from 'expo-router';
import { useRef, useState } from 'react';
import { Keyboard, type LayoutChangeEvent, type ScrollView } from 'react-native';
import { alerts } from '@/platform/alerts';
import { LEAVE_MS } from '@/ui/motion';
import { useFieldChain } from '@/ui/useFieldChain';
import { useOnFocus } from '@/ui/useOnFocus';
import { PERSONAL_FIELDS } from '../form/profileForm';
import type { AskedField, TabView } from '../state/tabView';
import type { PanelId } from './panelTitles';

/** An alert keeps the focus, and with it the keyboard, until it has faded. */
const AFTER_ALERT_MS = 2 * LEAVE_MS;

const PANEL_OF: Record<AskedField, PanelId> = {
  email: 'account',
  code: 'account',
  name: 'identity',
  phone: 'identity',
  birthDate: 'identity',
  gender: 'body',
  height: 'body',
  weight: 'body',
};

const BODY_FIELDS = ['height', 'weight'] as const;
const ACCOUNT_FIELDS = ['email', 'code'] as const;
const dismissKeyboard = () => Keyboard.dismiss();

export type Chain<Name extends string> = ReturnType<typeof useFieldChain<Name>>;

/** What is open on the tab and where the cursor is. The operations in `view` never change. */
export function useTabView() {
  const navigation = useNavigation<{ setParams(params: object): void; isFocused(): boolean }>();
  const [panel, setPanel] = useState<PanelId | null>(null);
  const [isSavedShown, setSavedShown] = useState(false);
  const [isPersonalUnfolded, setPersonalUnfolded] = useState(false);
  const personalField = useFieldChain(PERSONAL_FIELDS, dismissKeyboard);
  const bodyField = useFieldChain(BODY_FIELDS, dismissKeyboard);
  const accountField = useFieldChain(ACCOUNT_FIELDS, dismissKeyboard);
  const bodyScroll = useRef<ScrollView>(null);
  const genderTop = useRef(0);
  const focusTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useOnFocus(() => setPersonalUnfolded(false));

  const [view] = useState(() => {
    function open(id: PanelId | null) {
      clearTimeout(focusTimer.current);
      Keyboard.dismiss();
      setPanel(id);
    }
    function focusNow(field: AskedField) {
      if (field === 'gender') bodyScroll.current?.scrollTo({ y: genderTop.current });
      else if (field === 'height' || field === 'weight') bodyField.focus(field);
      else if (field === 'email' || field === 'code') accountField.focus(field);
      else personalField.focus(field);
    }
    const tabView: TabView = {
      reveal(field) {
        if (PANEL_OF[field] === 'identity') setPersonalUnfolded(true);
        open(PANEL_OF[field]);
      },
      focus(field) {
        clearTimeout(focusTimer.current);
        focusTimer.current = setTimeout(() => alerts.current() || focusNow(field), AFTER_ALERT_MS);
      },
      showSaved() {
        open(null);
        setSavedShown(navigation.isFocused());
      },
      showSignedIn(isNewAccount) {
        navigation.setParams({ focus: isNewAccount ? 'registration' : undefined });
        if (isNewAccount) open('identity');
      },
    };
    return { ...tabView, open };
  });

  return {
    view,
    panel,
    isSavedShown,
    setSavedShown,
    isPersonalUnfolded,
    setPersonalUnfolded,
    personalField,
    bodyField,
    accountField,
    bodyScroll,
    onGenderLayout: ({ nativeEvent }: LayoutChangeEvent) => void (genderTop.current = nativeEvent.layout.y),
  };
}
