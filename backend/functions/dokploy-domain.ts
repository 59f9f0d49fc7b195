import { lookup } from 'node:dns/promises'
import { toSentDomain } from '../../src/core/site/domain-name.ts'
import { getCustomDomain } from '../../src/core/site/site-mode.ts'
import { validateSubdomain } from '../../src/core/site/subdomain.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { callerOf, serviceClient } from './shared/client.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

const MANAGERS = ['owner', 'admin']
const STAFF = [...MANAGERS, 'vovivudu']

/** The addresses that a name leads to. */
type Resolver = (domain: string) => Promise<string[]>

const resolve: Resolver = async (domain) =>
  (await lookup(domain, { all: true, family: 4 })).map(({ address }) => address)

/**
 * Gives a club's site its addresses, or takes them back. This server answers under every name that stands at a
 * club, so there is nothing to set up beyond what is checked here; names and certificates belong to the proxy in
 * front of it.
 */
export default async function dokployDomain(request: Request, find = resolve): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы управлять адресом клуба')
  const asked = await readJson(request)
  const club = text(asked.clubId)
  const role = await caller.client.rpc('get_club_role', {
    p_user_id: caller.accountId ?? '',
    p_clan_id: club,
  })
  if (!STAFF.includes(role.data ?? '')) return refuse(403, 'Адресом клуба управляют только его сотрудники')

  const action = text(asked.action)
  // A subdomain always leads here. Where a domain leads, its holder decides.
  if (action.endsWith('-custom-domain') && !MANAGERS.includes(role.data ?? ''))
    return refuse(403, 'Свой домен подключают владелец и администраторы клуба')
  const domain = toSentDomain(text(asked.domain))
  switch (action) {
    case 'create':
      return confirmSubdomain(club, text(asked.subdomain), true)
    case 'delete':
      return confirmSubdomain(club, text(asked.subdomain), false)
    case 'verify-dns': {
      const fault = await findFault(domain, find)
      return reply({ valid: !fault, message: fault ?? 'DNS настроен правильно' })
    }
    case 'add-custom-domain':
      return connect(club, domain, find)
    case 'remove-custom-domain':
      await store(club, null)
      return reply({ success: true, message: 'Домен отключен' })
    default:
      return refuse(400, 'Неизвестное действие')
  }
}

async function confirmSubdomain(club: string, name: string, isWanted: boolean): Promise<Response> {
  const fault = name ? validateSubdomain(name) : 'Не указан поддомен'
  if (fault) return refuse(400, fault)
  const holder = await unwrap(serviceClient().from('clans').select('id').eq('subdomain', name).maybeSingle())
  if (holder && holder.id !== club) return refuse(409, 'Этот поддомен уже занят')
  return holder || !isWanted
    ? reply({ success: true, errors: [] })
    : reply({ success: false, errors: ['Поддомен ещё не сохранён у клуба'] })
}

/** What speaks against a domain as a club's own, in words. */
async function findFault(domain: string, find: Resolver): Promise<string | null> {
  if (getCustomDomain({ hostname: domain, search: '' }) !== domain) return 'Этот домен не подключить'
  const server = process.env.SERVER_ADDRESS || '127.0.0.1'
  const addresses = await find(domain).catch((): string[] => [])
  if (!addresses.length) return 'DNS не настроен: у домена нет A-записи'
  return addresses.includes(server)
    ? null
    : `DNS не настроен: домен ведёт на ${addresses[0]}, а не на ${server}`
}

async function connect(club: string, domain: string, find: Resolver): Promise<Response> {
  const message = await findFault(domain, find)
  if (message) return reply({ success: false, message, error: 'DNS not configured' })
  return (await store(club, domain))
    ? reply({ success: true, message: 'Домен подключен!' })
    : reply({ success: false, message: 'Этот домен уже подключён к другому клубу' })
}

/** Whether the domain was free. */
async function store(club: string, domain: string | null): Promise<boolean> {
  const { error } = await serviceClient()
    .from('clans')
    .update({ custom_domain: domain, custom_domain_verified: Boolean(domain) })
    .eq('id', club)
  if (error && error.code !== '23505') throw error
  return !error
}
