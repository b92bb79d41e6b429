import { setAppActive } from './appState.memory';
import { phonePart } from './memoryPhone';
import type { Photos, PickOptions } from './photos.types';

export const gallery = phonePart('gallery', () => ({
  allowed: true,
  /** The content, in base64, of the photo that the member picks next; null when they cancel. */
  choice: '/9j/4AAQSkZJRgABAQAAAQABAAD/2Q==' as string | null,
}));

const URI_PREFIX = 'data:image/jpeg;base64,';

export const photos = {
  requestPermission: async () => gallery.allowed,
  async pick({ withBase64 }: PickOptions) {
    // The library is an app of its own. Whatever reloads when ours comes back does so before the photo is here.
    setAppActive(false);
    await Promise.resolve();
    setAppActive(true);
    const { choice } = gallery;
    if (choice === null) return null;
    return {
      uri: URI_PREFIX + choice,
      base64: withBase64 ? choice : null,
      sizeBytes: Math.floor(choice.length * 0.75),
    };
  },
  async attach(form: FormData, field: string, uri: string, fileName: string) {
    const content = Buffer.from(uri.slice(URI_PREFIX.length), 'base64');
    form.append(field, new Blob([content], { type: 'image/jpeg' }), fileName);
  },
} satisfies Photos;
