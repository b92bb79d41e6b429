/*
 * Backs the key-value store with a map that outlives the app. `prepareAsync` puts the SQL on a
 * statement, `runAsync` carries it out and keeps the rows, and later calls take those rows away,
 * one at a time or all at once.
 */
import type { Engine } from './engine';
import { nativeModule } from './nativeModule';

/** Understands the few statements of expo-sqlite's key-value store, and no other SQL. */
export function sqliteModule({ soon }: Engine, disk: Map<string, string>) {
  function rowsOf(sql: string, key: string, value: string): unknown[][] {
    if (sql.includes('user_version')) return [[1]];
    if (sql.startsWith('SELECT key')) return [...disk.keys()].map((name) => [name]);
    if (sql.startsWith('SELECT value')) return disk.has(key) ? [[disk.get(key)]] : [];
    if (sql.startsWith('INSERT')) disk.set(key, value);
    if (sql.startsWith('DELETE')) disk.delete(key);
    return [];
  }

  class NativeStatement {
    sql = '';
    rows: unknown[][] = [];

    /**
     * The first row travels with the answer and leaves `rows`. With the keys a and b stored,
     * `firstRowValues` is ['a'] and only ['b'] is left for `stepAsync` or `getAllAsync`.
     */
    runAsync = (_database: unknown, values: { 0: string; 1: string }) =>
      soon(() => {
        this.rows = rowsOf(this.sql, values[0], values[1]);
        return { changes: 1, lastInsertRowId: 0, firstRowValues: this.rows.shift() ?? [] };
      });
    /**
     * The second word of the statement: "SELECT value FROM" gives ['value'].
     */
    getColumnNamesAsync = async () => this.sql.split(/\W+/).slice(1, 2);
    stepAsync = async () => this.rows.shift() ?? null;
    getAllAsync = async () => this.rows.splice(0);
    finalizeAsync = async () => {};
  }

  // A plain function can be called with `new`, and the object it returns then takes the place of
  // the new one.
  function NativeDatabase() {
    return nativeModule({
      prepareAsync: async (statement: NativeStatement, sql: string) => (statement.sql = sql),
    });
  }

  return nativeModule({ NativeDatabase, NativeStatement, defaultDatabaseDirectory: '/data' });
}
