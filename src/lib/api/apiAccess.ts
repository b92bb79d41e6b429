import { http } from '@/platform/http';
import type { Http, RequestFunction } from '@/platform/http.types';
import { readText } from '../read';
import { createApiFetchPolicy } from './readPolicy';

const PRODUCTION_API_BASE = process.env.EXPO_PUBLIC_PRODUCTION_API_BASE_URL || 'https://api.velmolab.example';
const DEVELOPER_API_BASE = process.env.EXPO_PUBLIC_DEVELOPER_API_BASE_URL || 'http://localhost:8787';
const INSTALL_MARKER = '__velmo_api_fetch_policy_v1__';

const trimBase = (address: string | undefined) => readText(address).replace(/\/+$/, '');

export function resolveApiBase(configured: string | undefined, development: boolean): string {
  return trimBase(configured) || trimBase(development ? DEVELOPER_API_BASE : PRODUCTION_API_BASE);
}

/** The marker sits on the client, so a hot reload of this module cannot wrap the policy in itself. */
export function installApiFetchPolicy(apiBase: string) {
  const client: Http & { [INSTALL_MARKER]?: { apiBase: string; fetchImpl: RequestFunction } } = http;
  const marker = {
    apiBase: trimBase(apiBase),
    fetchImpl: client[INSTALL_MARKER]?.fetchImpl ?? client.request,
  };
  client[INSTALL_MARKER] = marker;
  client.request = createApiFetchPolicy(marker);
}

export const API_BASE = resolveApiBase(process.env.EXPO_PUBLIC_API_BASE_URL, false);

// At load, so that no request can come before the policy.
installApiFetchPolicy(API_BASE);

const sentHeaders = new WeakMap<Response, RequestInit['headers']>();

/** Like `fetch`, under the read policy. Takes a whole address: `API_BASE` and a path. */
export async function apiFetch(address: string, init?: RequestInit): Promise<Response> {
  const response = await http.request(address, init);
  if (response.status === 401) sentHeaders.set(response, init?.headers);
  return response;
}

/**
 * The Authorization header that a 401 refused, empty if none was sent; undefined for an answer that did not
 * come through `apiFetch`. By the time a refusal arrives, somebody else may have signed in.
 */
export function refusedAuthorization(response: Response): string | undefined {
  if (!sentHeaders.has(response)) return undefined;
  return new Headers(sentHeaders.get(response)).get('Authorization') ?? '';
}
