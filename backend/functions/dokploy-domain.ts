import { validateSubdomain } from '../../src/core/site/subdomain.ts'
import { callerOf, serviceClient } from './shared/client.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/**
 * Gives a club's site its address under the sites' domains, or takes it back. This server answers under every
 * name that stands at a club, so there is nothing to set up beyond what is checked here; names and certificates
 * belong to the proxy in front of it.
 */
export default async function dokployDomain(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы управлять адресом клуба')
  const { action, subdomain, clubId } = await readJson(request)
  const name = text(subdomain)
  const club = text(clubId)
  const fault = name ? validateSubdomain(name) : 'Не указан поддомен'
  if (fault) return refuse(400, fault)

  const owns = await caller.client.rpc('owns_club', { p_clan_id: club })
  if (!owns.data) return refuse(403, 'Адресом клуба управляет только его владелец')
  const holder = await serviceClient().from('clans').select('id').eq('subdomain', name).maybeSingle()
  if (holder.error) throw holder.error
  if (holder.data && holder.data.id !== club) return refuse(409, 'Этот поддомен уже занят')

  if (action === 'delete') return reply({ success: true })
  if (action !== 'create') return refuse(400, 'Неизвестное действие')
  return holder.data
    ? reply({ success: true, errors: [] })
    : reply({ success: false, errors: ['Поддомен ещё не сохранён у клуба'] })
}
