export interface PickOptions {
  /** The compression quality, from 0 to 1. */
  quality: number;
  /** Lets the member crop the photo, where the device can. */
  crop?: boolean;
  withBase64?: boolean;
}

interface PickedPhoto {
  /** Good for showing the photo and for `attach`, until the app is closed. */
  uri: string;
  base64: string | null;
  /** Null where the device doesn't tell. */
  sizeBytes: number | null;
}

export interface Photos {
  requestPermission(): Promise<boolean>;
  /** One image from the library; null when the member cancels. */
  pick(options: PickOptions): Promise<PickedPhoto | null>;
  /** Adds a picked photo to a multipart form as a file of the type image/jpeg. */
  attach(form: FormData, field: string, uri: string, fileName: string): Promise<void>;
}
