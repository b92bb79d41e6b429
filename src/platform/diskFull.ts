const DISK_FULL = /sqlite_full|database or disk is full|database is full|disk is full/i;

export function isDiskFull(error: unknown): boolean {
  const { message, code } = Object(error) as { message?: unknown; code?: unknown };
  return DISK_FULL.test(`${String(message ?? error)} ${String(code)}`);
}
