/*
 * Records a signed-in person's consent to a club's document. The stored document is compared with
 * what the request names, and the row takes its club, type and version from there, while the
 * browser details are the sender's own and cut to length.
 */
import { unwrap } from '../../src/core/writing/write.ts'
import { callerOf, serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, senderOf, text } from './shared/reply.ts'

/** The same as of all that somebody adds. */
const ROWS = { most: 100_000, together: 3 }

/** Stores that somebody has accepted a club's document, as it is worded now. Doing so twice is no mistake. */
async function recordConsent(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller?.accountId) return refuse(401, 'Войдите, чтобы принять документ')
  const sent = await readJson(request)
  const service = serviceClient()
  const { data: document, error } = await service
    .from('clan_legal_documents')
    .select('id, clan_id, doc_type, version, is_active')
    .eq('id', text(sent.document_id))
    .maybeSingle()
  // Postgres gives 22P02 for an id that it can't parse. Then there is no document, and the answer
  // is 404 instead of a failure.
  if (error && error.code !== '22P02') throw error
  if (!document?.is_active || document.clan_id !== text(sent.clan_id))
    return refuse(404, 'Документ больше не действует')
  // A missing or non-numeric version becomes NaN, which equals nothing, so it is refused as well.
  if (document.version !== Number(sent.doc_version))
    return refuse(409, 'Документ только что изменился. Прочитайте новый текст')
  if (!(await hasLeft(caller, 'rows added', ROWS)))
    return refuse(429, 'За день добавлено слишком много. Продолжите завтра')

  // A second consent to the same version is ignored, so the first row keeps its address and
  // browser details.
  const stored = service.from('consent_records').upsert(
    {
      clan_id: document.clan_id,
      user_id: caller.accountId,
      doc_type: document.doc_type,
      doc_version: document.version,
      document_id: document.id,
      user_agent: text(sent.user_agent).slice(0, 500),
      screen_resolution: text(sent.screen_resolution).slice(0, 20),
      consent_method: text(sent.consent_method).slice(0, 50),
      ip_address: senderOf(request),
    },
    { onConflict: 'user_id,clan_id,doc_type,doc_version', ignoreDuplicates: true },
  )
  await unwrap(stored)
  return reply({ success: true })
}

export default once(recordConsent)
