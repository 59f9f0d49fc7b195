import { toSentDomain, toTypedDomain } from '../../src/core/site/domain-name.ts'
import { getCustomDomain } from '../../src/core/site/site-mode.ts'
import { validateSubdomain } from '../../src/core/site/subdomain.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { type Caller, callerOf, serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { findByName } from './shared/outside.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { CLUB_MANAGERS, clubRoleOf } from './shared/rights.ts'

/** Each asks others for the addresses of a name, and tells whether a club has it. */
const LOOKS = { most: 200 }

/** The addresses that a name leads to. */
type Resolver = (domain: string) => Promise<string[]>

const resolve: Resolver = async (domain) =>
  (await findByName(domain)).flatMap(({ address, family }) => (family === 4 ? [address] : []))

/**
 * Gives a club's site its addresses, or takes them back. This server answers under every name that stands at a
 * club, so there is nothing to set up beyond what is checked here; names and certificates belong to the proxy in
 * front of it.
 */
async function dokployDomain(request: Request, find = resolve): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы управлять адресом клуба')
  const asked = await readJson(request)
  const club = text(asked.clubId)
  const role = await clubRoleOf(caller, club)
  if (!CLUB_MANAGERS.includes(role)) return refuse(403, 'Адрес клуба меняют владелец и администраторы')

  const action = text(asked.action)
  const domain = toSentDomain(text(asked.domain))
  const looks = action === 'verify-dns' || action === 'add-custom-domain'
  if (looks && !(await hasLeft(caller, 'domains', LOOKS)))
    return refuse(429, 'На сегодня хватит. Проверьте завтра')
  const judge = async () => (await findFault(domain, find)) ?? (await findHolder(domain, club, caller))
  switch (action) {
    // A subdomain always leads here, so there is nothing to be made or taken away.
    case 'create':
      return confirmSubdomain(club, text(asked.subdomain))
    case 'delete':
      return reply({ success: true, errors: [] })
    case 'verify-dns': {
      const fault = await judge()
      return reply({ valid: !fault, message: fault ?? 'DNS настроен правильно' })
    }
    case 'add-custom-domain': {
      const message = await judge()
      if (message) return reply({ success: false, message, error: 'DNS not configured' })
      return (await store(club, domain))
        ? reply({ success: true, message: 'Домен подключен!' })
        : reply({ success: false, message: 'Этот домен уже подключён к другому клубу' })
    }
    case 'remove-custom-domain':
      await store(club, null)
      return reply({ success: true, message: 'Домен отключен' })
    default:
      return refuse(400, 'Неизвестное действие')
  }
}

export default once(dokployDomain)

async function confirmSubdomain(club: string, name: string): Promise<Response> {
  const fault = name ? validateSubdomain(name) : 'Не указан поддомен'
  if (fault) return refuse(400, fault)
  // Whether another club has it is told where it is chosen, which is counted.
  const held = await unwrap(serviceClient().from('clans').select('id').match({ id: club, subdomain: name }))
  return held.length
    ? reply({ success: true, errors: [] })
    : reply({ success: false, errors: ['Поддомен ещё не сохранён у клуба'] })
}

/** What speaks against a domain as a club's own, in words. */
async function findFault(domain: string, find: Resolver): Promise<string | null> {
  if (getCustomDomain({ hostname: domain, search: '' }) !== domain) return 'Этот домен не подключить'
  const server = process.env.SERVER_ADDRESS || '127.0.0.1'
  const addresses = await find(domain).catch(({ code }): string[] | null => (code === 'ETIMEOUT' ? null : []))
  if (!addresses) return 'Серверы DNS этого домена не отвечают. Проверьте ещё раз позже'
  if (!addresses.length) return 'DNS не настроен: у домена нет A-записи'
  return addresses.includes(server)
    ? null
    : `DNS не настроен: домен ведёт на ${addresses[0]}, а не на ${server}`
}

/** Whoever has a domain has all names below it, and with `www.` the one above. They may lead here before he uses them. */
async function findHolder(domain: string, club: string, caller: Caller): Promise<string | null> {
  const labels = domain.split('.')
  const related = [`www.${domain}`, ...labels.slice(2).map((_, index) => labels.slice(index + 1).join('.'))]
  const holders = await unwrap(
    serviceClient().from('clans').select('id, custom_domain').in('custom_domain', related).neq('id', club),
  )
  for (const { id, custom_domain } of holders)
    if (!CLUB_MANAGERS.includes(await clubRoleOf(caller, id)))
      return `Этот домен уже подключён к другому клубу вместе с ${toTypedDomain(custom_domain ?? '')}`
  return null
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
