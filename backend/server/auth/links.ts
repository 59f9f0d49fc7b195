import type { Run } from '../database/database.ts'
import type { Incoming, Outgoing } from '../http/exchange.ts'
import type { AuthContext, Body } from './context.ts'
import { showLetter } from './letter-page.ts'
import { hashPassword, isPassword, isStrong } from './passwords.ts'
import { findProof, findTarget, type Proof, redeemProof, refuseChange } from './proofs.ts'

/** As hosted services say it. */
const ONE_LETTER_LEFT = 'Confirmation link accepted. Please proceed to confirm link sent to the other email'

/** Marks a link that somebody has pressed on our own host. */
const PRESSED = 'pressed'

/** Links that prove who has come: mostly those of letters. */
export function createLinks({ database, sessions, browsers, findAddresses }: AuthContext) {
  /** A link asks for a press first, unless a function has made it just now for somebody who waits. */
  async function openLink(incoming: Incoming): Promise<Outgoing> {
    const proof = await findProof(database.run, incoming.query.get('token') ?? '')
    if (!proof || proof.purpose === 'magiclink') return followLink(incoming, takeProof())
    if (incoming.query.has(PRESSED) && isKnownBrowser(incoming, proof))
      return followLink(incoming, takeProof())
    const target = await findPage(incoming, proof)
    const leavesSite = isElsewhere(incoming, target)
    const password = needsPassword(incoming, proof) && !leavesSite ? 'wanted' : 'known'
    return showLetter({ ...proof, purpose: proof.purpose, target, leavesSite, password })
  }

  const findPage = async (incoming: Incoming, { purpose, target }: Proof) =>
    new URL((await findAddresses(incoming, purpose, target)).target)

  /**
   * Letters lead to our own host. Where somebody has signed up on a club's, only that one knows his browser, so a press leads on
   * there.
   */
  const isElsewhere = ({ query, origin }: Incoming, { host }: URL) =>
    !query.has(PRESSED) && host !== new URL(origin).host

  const isKnownBrowser = (incoming: Incoming, { account }: Proof) =>
    browsers.recognise(incoming, account) !== undefined

  /**
   * Anybody can sign up with any address, and the letter reaches its holder. So the password is the one that he has given
   * in this browser, or gives now.
   */
  const needsPassword = (incoming: Incoming, proof: Proof) =>
    proof.purpose !== 'recovery' && proof.purpose !== 'email_release' && !isKnownBrowser(incoming, proof)

  async function pressLink(incoming: Incoming, { password, refused }: Body): Promise<Outgoing> {
    if (refused) return followLink(incoming, refuseChange)
    const token = incoming.query.get('token') ?? ''
    const proof = await findProof(database.run, token)
    if (!proof || proof.purpose === 'magiclink' || !needsPassword(incoming, proof))
      return followLink(incoming, takeProof())
    const { purpose, account } = proof
    const target = await findPage(incoming, proof)
    if (isElsewhere(incoming, target)) {
      const there = new URLSearchParams({ token, type: purpose, [PRESSED]: 'yes' })
      return leadTo(new URL(`/auth/v1/verify?${there}`, target))
    }
    if (!isStrong(password))
      return showLetter({ ...proof, purpose, target, leavesSite: false, password: 'too short' })
    const asker = { line: incoming.peer, account: account.id }
    const isSame = await isPassword(password, account.encrypted_password, asker)
    return followLink(incoming, takeProof(isSame ? undefined : await hashPassword(password, asker)))
  }

  const takeProof = (passwordHash?: string) => (run: Run, token: string) =>
    redeemProof(run, token, passwordHash)

  /**
   * Whoever opens the link is signed in, which the page learns from the fragment. Not so who gives up his address: it may have
   * been the last that he had to do with the account.
   */
  async function followLink(incoming: Incoming, redeem: ReturnType<typeof takeProof>): Promise<Outgoing> {
    const asked = await findTarget(database.run, incoming.query.get('token') ?? '')
    let target = new URL((await findAddresses(incoming, undefined, asked)).target)
    try {
      const { account, purpose, waits } = await database.transaction((run) =>
        redeem(run, incoming.query.get('token') ?? ''),
      )
      target = new URL((await findAddresses(incoming, purpose, asked)).target)
      if (waits || purpose === 'email_release') {
        target.hash = String(new URLSearchParams({ message: waits ? ONE_LETTER_LEFT : 'Email changed' }))
        return leadTo(target)
      }
      if (redeem === refuseChange) target.pathname = '/reset-password'
      const { user: _, ...session } = await sessions.open(account.id, target.hostname, purpose === 'recovery')
      target.hash = String(new URLSearchParams({ ...asTexts(session), type: purpose }))
      // Whoever has forgotten his password, or came another way, has given none.
      return leadTo(
        target,
        purpose === 'recovery' || purpose === 'magiclink' ? {} : browsers.remember(incoming, account),
      )
    } catch {
      target.hash = String(
        new URLSearchParams({
          error: 'access_denied',
          error_code: 'otp_expired',
          error_description: 'Email link is invalid or has expired',
        }),
      )
      return leadTo(target)
    }
  }

  return { openLink, pressLink }
}

const leadTo = ({ href }: URL, headers = {}): Outgoing => ({
  status: 303,
  headers: { location: href, 'cache-control': 'no-store', ...headers },
})

const asTexts = (values: object) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, String(value)]))
