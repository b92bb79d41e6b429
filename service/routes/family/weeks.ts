/*
 * Serves a family's week as one member sees it: the week asked for, or the one after it with a tag
 * for conditional requests. In both, the owner's calendar decides which weeks exist, while the
 * payload is built for the viewer.
 */
import { createHash } from 'node:crypto';
import { z } from 'zod';
import { Answer, refusal } from '../../frame/answer';
import { ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { familyOf } from '../../world/family/family';
import { familyWeekPayload } from '../../world/family/familyWeekPayload';
import { targetWeekPayload } from '../../world/family/targetWeekPayload';
import { refuseUnknownWeek } from '../../world/plan/planCalendar';
import { weekAskedFor, weekIndexText, weekQuery } from '../weekFields';

const readWeek = route(
  'GET /family/nutrition/week-plan',
  {
    query: {
      ...weekQuery,
      view: z.enum(['family_viewer_compact', 'family_compact']).optional(),
      snapshot_contract: z.enum(['family_week_compact_v2', 'family_week_compact_v1']).optional(),
    },
  },
  ({ member, query }) => {
    const family = familyOf(member);
    return familyWeekPayload(family, member, weekAskedFor(family.owner, query), query.view);
  },
);

const readTargetWeek = route(
  'GET /family/nutrition/target-week-plan',
  {
    query: {
      source_week_key: ymd,
      target_week_key: ymd,
      source_week_index: weekIndexText,
      target_week_index: weekIndexText,
    },
    headers: { 'if-none-match': z.string().optional() },
  },
  ({ member, query, headers }) => {
    const family = familyOf(member);
    // Indexes must be neighbours: 2 and 3 pass, 2 and 4 or 3 and 2 give 422. The two checks below
    // then tie each index to its key.
    if (query.target_week_index !== query.source_week_index + 1) throw refusal(422, 'target_week_not_next');
    refuseUnknownWeek(family.owner, { week_key: query.source_week_key, week_index: query.source_week_index });
    refuseUnknownWeek(family.owner, { week_key: query.target_week_key, week_index: query.target_week_index });
    const week = targetWeekPayload(family, member, query.target_week_index);
    // Hashes the finished payload, so any change in what this viewer would see gives a new tag. It
    // keeps 32 hex digits, 128 bits, inside the quotes that the header's syntax requires.
    const ETag = `"${createHash('sha256').update(JSON.stringify(week)).digest('hex').slice(0, 32)}"`;
    // The week is already built by now, so a match saves the transfer, not the work. The header
    // must equal the tag exactly, quotes included.
    return headers['if-none-match'] === ETag
      ? new Answer(304, undefined, { ETag })
      : new Answer(200, week, { ETag });
  },
);

export const familyWeeksArea: Area = { routes: [readWeek, readTargetWeek] };
