import { startSession } from '../../backend/account.ts'
import { callFunction } from '../../backend/call-function.ts'
import { createLogger } from '../../logger.ts'
import { getOwnAddress } from '../../site/own-address.ts'
import { Refused } from '../../writing/write.ts'
import { clearPendingClubId } from '../club-context.ts'
import { signInAddress } from '../next-page.ts'

const log = createLogger('Auth')

export interface Welcome {
  session?: { access_token: string; refresh_token: string }
  /** He had an account when this device last signed him in, and has none any more. */
  is_gone?: boolean
  /** Signs in whichever browser opens it. */
  login_url?: string
  player?: { id: string; name: string; avatar_url: string | null }
  /** The club that the person came from. */
  club_context?: { club_id: string; name: string }
}

const FAILURES = {
  'telegram-auth': 'Ошибка авторизации через Telegram',
  'vk-auth': 'Ошибка VK авторизации. Попробуйте ещё раз.',
}

type Voucher = keyof typeof FAILURES

/** Has the function check a proof. Nobody is signed in by that: its answer holds what a session is opened with. */
export const checkProof = (name: Voucher, proof: object, clubId: string | null) =>
  callFunction<Welcome>(
    name,
    { ...proof, ...(clubId && { club_id: clubId }) },
    { retries: 2, refusal: FAILURES[name] },
  )

/** Opens a session for whom Telegram or VK vouches. */
export async function signInWithProof(
  name: Voucher,
  proof: object,
  clubId: string | null,
  next: string | null,
): Promise<Welcome> {
  const answer = await checkProof(name, proof, clubId)
  const { session, login_url } = answer
  const opened = session && (await startSession(session))
  if (!opened || opened.error) {
    if (!login_url) throw new Refused(FAILURES[name])
    log.warn('setSession failed, trying magic link:', opened?.error)
    const way = new URL(login_url)
    way.searchParams.set('redirect_to', getOwnAddress(signInAddress(next)))
    location.assign(way)
  }
  if (answer.club_context) clearPendingClubId()
  return answer
}
