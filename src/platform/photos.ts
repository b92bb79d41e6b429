/*
 * Picks a photo with expo-image-picker and turns its uri into a form file, reading the bytes
 * through `http`.
 */
import { http } from './http';
import { jpegFile } from './jpegFile';
import type { Photos, PickOptions } from './photos.types';

const library = () => import('expo-image-picker');

export const photos = {
  requestPermission: async () => (await (await library()).requestMediaLibraryPermissionsAsync()).granted,
  async pick({ quality, crop = false, withBase64 = false }: PickOptions) {
    const { launchImageLibraryAsync } = await library();
    const options = { quality, allowsEditing: crop, base64: withBase64 };
    // A cancelled pick has no assets, so `photo` is undefined and the result null.
    const photo = (await launchImageLibraryAsync({ mediaTypes: 'images', ...options })).assets?.[0];
    return photo ? { uri: photo.uri, base64: photo.base64 ?? null, sizeBytes: photo.fileSize ?? null } : null;
  },
  async attach(form: FormData, field: string, uri: string, fileName: string) {
    // The whole photo is read into memory before the form gets it; if reading fails, nothing is
    // appended.
    form.append(field, jpegFile(await (await http.request(uri)).arrayBuffer(), fileName));
  },
} satisfies Photos;
