import { useRef, useState } from 'react';
import { failureText } from '@/lib/failureText';
import { type DirectoryChange, type DirectoryPath, mutateDirectory } from './mutateDirectory';

/** For a form that sends one change at a time. `send` gives null unless the service has confirmed it. */
export function useDirectorySend(owner: string, failure: string) {
  const [state, setState] = useState({ busy: false, message: '' });
  const isSending = useRef(false);

  async function send(path: DirectoryPath, body: DirectoryChange) {
    if (isSending.current) return null;
    isSending.current = true;
    setState({ busy: true, message: '' });
    let message = '';
    try {
      return await mutateDirectory(owner, path, body);
    } catch (error) {
      message = failureText(error, failure);
      return null;
    } finally {
      isSending.current = false;
      setState({ busy: false, message });
    }
  }

  return { ...state, send };
}
