import { ownEmail, readVoucher } from '../../../src/core/made-up-email.ts'
import type { Account } from './accounts.ts'

const services = { telegram: 'Telegram', vk: 'VK', phone: 'с входом по телефону' }

/**
 * Whose account it is, for somebody who may never have heard of it. The holder has chosen his name himself, so only its
 * letters and digits are shown: it could hold the address of a site.
 */
export function describeHolder({
  email,
  raw_app_meta_data: proven,
  raw_user_meta_data: typed,
}: Account): string {
  if (ownEmail(email)) return `аккаунт ${email}`
  const { way } = readVoucher(email) ?? {}
  const service = way ? services[way] : 'гостя'
  const name = String(typed.full_name ?? typed.display_name ?? '')
    .replace(/[^\p{L}\p{N}-]+/gu, ' ')
    .trim()
    .slice(0, 40)
  const username = proven.telegram_username && `(@${proven.telegram_username})`
  return ['аккаунт', service, name, username].filter(Boolean).join(' ')
}
