/**
 * Whom another service vouches for, or a club has noted without an address, has one that is made up: `telegram_5@…`. No mail
 * reaches it, and nobody can sign up with such an address. Real ones look alike (`telegram_ivan@mail.ru`), so everybody asks
 * here; `app.is_made_up` and its neighbours answer the same in the database.
 */
export const isMadeUp = (email: string) => email.endsWith('.invalid')

/** The address at which somebody can be reached. */
export const ownEmail = (email: string | null | undefined) => (email && !isMadeUp(email) ? email : undefined)

const VOUCHED_DOMAIN = 'accounts.tavrello.invalid'

interface Voucher {
  way: 'telegram' | 'phone' | 'vk'
  /** Who he is there. */
  number: string
  /** The club whose own bot vouches for him, in this club alone. */
  clubId?: string
}

/** The address of an account for which one of these services vouches; of a club's own bot with its id. */
export const makeUpEmail = ({ way, number, clubId }: Voucher, botId?: number) =>
  `${way}_${number}@${clubId ? `bot${botId}.${clubId}.` : ''}${VOUCHED_DOMAIN}`

const VOUCHED = new RegExp(
  `^(telegram|phone|vk)_(\\d+)@(?:bot\\d+\\.([\\da-f-]{36})\\.)?${VOUCHED_DOMAIN.replaceAll('.', '\\.')}$`,
  'i',
)

/** Who vouches for the account that has this address, and for whom; undefined where it is the holder's own. */
export function readVoucher(email: string | null | undefined): Voucher | undefined {
  const [, way, number, clubId] = VOUCHED.exec(email ?? '') ?? []
  return way && number ? { way: way as Voucher['way'], number, clubId } : undefined
}
