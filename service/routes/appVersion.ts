/*
 * Tells the app whether it has to update and takes its heartbeats. The policy is one value per
 * world, which a control route replaces and the open policy route translates for the app.
 * Heartbeats are checked against their schema, acknowledged and not stored.
 */
import { z } from 'zod';
import { DONE } from '../frame/controls';
import { text } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { worldPart } from '../world/world';

const policySchema = z.strictObject({
  mode: z.enum(['force', 'soft', 'none']),
  min_supported_version: z.string().optional(),
  latest_version: z.string().optional(),
  message: z.string().optional(),
  update_url: z.string().optional(),
  update_button_label: z.string().optional(),
});

/**
 * Until a control call sets a policy, the answer asks for no update and has no notice fields.
 */
const versionOf = worldPart('version', (): { policy: z.output<typeof policySchema> } => ({
  policy: { mode: 'none' },
}));

const readPolicy = openRoute(
  'GET /app/version-policy',
  {
    query: {
      app_version: text.optional(),
      platform: z.literal('android').optional(),
      runtime_version: text.optional(),
      channel: text.optional(),
    },
    headers: {
      'x-app-version': z.string(),
      'x-app-build': z.string(),
      'x-app-platform': z.string(),
      'x-app-runtime-version': z.string(),
      'x-app-channel': z.string(),
      'x-app-device-id': z.string(),
    },
  },
  ({ world }) => {
    // The mode is split off and told three ways, while the rest goes to the top level unchanged. A
    // policy of mode 'soft' with latest_version '2.0' gives effective.mode 'soft', force_update
    // false, soft_update true and latest_version '2.0'.
    const { mode, ...notice } = versionOf(world).policy;
    return { effective: { mode }, force_update: mode === 'force', soft_update: mode === 'soft', ...notice };
  },
);

/**
 * Nullable is not optional here: build_number, runtime_version and channel may be null, but their
 * keys must be sent.
 */
const heartbeatSchema = z.object({
  device_id: z.string().regex(/^(appdevice_v1_android_[0-9a-f]{64}|appdev_.+)$/),
  app_version: z.string(),
  build_number: z.string().nullable(),
  platform: z.literal('android'),
  runtime_version: z.string().nullable(),
  channel: z.string().nullable(),
});

export const appVersionArea: Area = {
  routes: [readPolicy, route('POST /app/version-heartbeat', { body: heartbeatSchema }, () => ({ ok: true }))],
  controls: [
    openRoute('POST /__control/version-policy', { body: policySchema }, ({ world, body }) => {
      // Replaces the policy whole, so a message set earlier is gone unless it is sent again.
      versionOf(world).policy = body;
      return DONE;
    }),
  ],
};
