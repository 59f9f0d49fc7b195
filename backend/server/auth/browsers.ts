import { randomBytes, timingSafeEqual } from 'node:crypto'
import type { Incoming, Resources } from '../http/exchange.ts'
import type { Account } from './accounts.ts'

const COOKIE = 'known_browser'
const YEAR = 365 * 24 * 3600

export type Browsers = ReturnType<typeof createBrowsers>

/**
 * A browser in which somebody has given an account's password is known to the account until it has another one. A
 * stranger's guesses don't use up its tries, even from the same home.
 */
export function createBrowsers({ tokens }: Pick<Resources, 'tokens'>) {
  const seal = (name: string, { id, encrypted_password }: Account) =>
    tokens.seal(`browser ${name} of ${id} with ${encrypted_password}`)

  return {
    /** The header that makes it known. */
    remember({ origin }: Incoming, account: Account) {
      const name = randomBytes(9).toString('base64url')
      const secure = origin.startsWith('https:') ? '; Secure' : ''
      return {
        'set-cookie': `${COOKIE}=${name}.${seal(name, account)}; Path=/auth/v1; Max-Age=${YEAR}; HttpOnly; SameSite=Lax${secure}`,
      }
    },
    /** What it is called, if the account knows it. */
    recognise({ headers }: Incoming, account: Account): string | undefined {
      const [, name = '', given = ''] =
        new RegExp(`(?:^|; *)${COOKIE}=([\\w-]+)\\.([\\w-]+)`).exec(headers.cookie ?? '') ?? []
      const right = Buffer.from(seal(name, account))
      const held = Buffer.from(given)
      return held.length === right.length && timingSafeEqual(held, right) ? name : undefined
    },
  }
}
