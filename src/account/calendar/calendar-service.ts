import { backendClient } from '../../core/backend-client';
import { backendFailure, Failed } from '../../core/client/failure';
import { newUuid, type QueryResult } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { ecritureImmediate, writeNow } from '../../core/client/write-now';
import { rowInSpite } from '../../core/offline/lost-answer';
import { trueNow } from '../../core/time/true-time';

const readToken = (userId: string) =>
  lignesOuEchec(backendClient.from('calendar_tokens').select('token').eq('user_id', userId));

/** The secret in the address of a user's calendar, made on the first visit. Rejects when it can't be known. */
export async function fetchCalendarToken(userId: string): Promise<string> {
  const [known] = await readToken(userId);
  if (known) return known.token;
  const { data, error, status } = await ecritureImmediate(
    backendClient.from('calendar_tokens').insert({ user_id: userId }).select('token').single(),
  );
  if (data) return data.token;
  const failure = backendFailure({ error, status });
  const [other] = failure.code === 'duplicate' ? await readToken(userId) : []; // made on another device meanwhile
  if (!other) throw new Failed(failure);
  return other.token;
}

/** The old address ends now, or the call fails. Gives the new secret. */
export async function renewCalendarToken(userId: string): Promise<QueryResult<string>> {
  const token = newUuid();
  const written = await writeNow(
    backendClient
      .from('calendar_tokens')
      .update({ token, updated_at: new Date(trueNow()).toISOString() })
      .eq('user_id', userId),
  );
  const look = () => backendClient.from('calendar_tokens').select('token').match({ user_id: userId, token });
  return written.success || (await rowInSpite(written, look)) ? { success: true, data: token } : written;
}
