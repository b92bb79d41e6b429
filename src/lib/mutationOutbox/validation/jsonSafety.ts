/*
 * Walks a value depth first and refuses, with the path to the spot, whatever JSON cannot hold and
 * whatever looks like a credential by its field name or its text.
 */
import { refuse } from '../errors';

const SECRET_NAMES = [
  'authorization',
  'access_token',
  'refresh_token',
  'token',
  'token_type',
  'cookie',
  'cookies',
  'password',
  'secret',
  'api_key',
  'session_id',
  'private_key',
];
const BEARER_TOKEN = /^bearer\s+\S/i;
const JSON_WEB_TOKEN = /^eyJ[\w-]*\.[\w-]+\.[\w-]+$/;

function assertSafeScalar(value: unknown, path: string) {
  if (typeof value === 'string') {
    const text = value.trim();
    if (BEARER_TOKEN.test(text) || JSON_WEB_TOKEN.test(text)) refuse(`secret_value_forbidden:${path}`);
  } else if (typeof value === 'number') {
    if (!Number.isFinite(value)) refuse(`non_finite_number:${path}`);
  } else if (value !== null && typeof value !== 'boolean') {
    refuse(`non_json_value:${path}`);
  }
}

/** The outbox is stored as JSON and in the clear: refuses what would not survive that, and credentials. */
export function assertJsonSafe(value: unknown, path: string, ancestors = new Set<object>()): void {
  if (typeof value !== 'object' || value === null) return assertSafeScalar(value, path);
  // Only the objects on the way down to this value are kept, as each is removed again on leaving.
  // A loop is therefore refused, while one object used twice side by side passes.
  if (ancestors.has(value)) refuse(`circular_value:${path}`);

  ancestors.add(value);
  if (Array.isArray(value)) {
    for (const [index, element] of value.entries()) assertJsonSafe(element, `${path}[${index}]`, ancestors);
  } else {
    for (const [name, member] of Object.entries(value)) {
      // The name alone decides, even when the value is empty, and neither case nor outer spaces
      // hide it.
      if (SECRET_NAMES.includes(name.trim().toLowerCase())) refuse(`secret_field_forbidden:${path}.${name}`);
      assertJsonSafe(member, `${path}.${name}`, ancestors);
    }
  }
  ancestors.delete(value);
}
