/*
 * Fetches the text of one application together with its id.
 */
import type { Sender } from '@/lib/api/memberRequest';
import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { firstText, readText } from '@/lib/read';

export async function fetchApplicationText(applicationId: string, sender: Sender) {
  // Fails before a request is made, since the id is a segment of the path.
  if (!applicationId) throw new Error('application_id_missing');
  const answer = await requestJson(`/membership/application/${pathSegment(applicationId)}/text`, {
    ...sender,
    query: { t: clock.now() },
    refusal: ({ reason, code }) => firstText(reason, code, 'membership_application_text_failed'),
  });
  // The answer's own id wins; the requested one fills in when it is empty.
  return { application_id: firstText(answer.application_id, applicationId), text: readText(answer.text) };
}
