/** A file of a form. The log of requests, which is sent as JSON, gets its size alone. */
export class SentFile {
  constructor(readonly bytes: Uint8Array) {}

  toJSON() {
    return { bytes: this.bytes.length };
  }
}

export const isForm = ({ headers }: Request) =>
  headers.get('Content-Type')?.startsWith('multipart/form-data') ?? false;

/** Undefined for a body that is not the form it claims to be. */
export async function readForm(request: Request): Promise<Record<string, string | SentFile> | undefined> {
  const form = await request.formData().catch(() => null);
  if (!form) return undefined;
  // The phone's types, which hold in the whole project, know no way to read a form.
  const sent = form as unknown as Iterable<[string, string | Blob]>;
  const parts: [string, string | SentFile][] = [];
  for (const [name, value] of sent) {
    const isText = typeof value === 'string';
    parts.push([name, isText ? value : new SentFile(new Uint8Array(await value.arrayBuffer()))]);
  }
  return Object.fromEntries(parts);
}
