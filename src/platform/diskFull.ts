// SQLite's words for it, and the browser's.
const DISK_FULL = /sqlite_full|database or disk is full|database is full|disk is full|QuotaExceededError/i;

export function isDiskFull(error: unknown): boolean {
  const { name, message, code } = Object(error) as Record<string, unknown>;
  return DISK_FULL.test(`${String(name)} ${String(message ?? error)} ${String(code)}`);
}
