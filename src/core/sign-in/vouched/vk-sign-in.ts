import { getOwnAddress } from '../../site/own-address.ts'
import { BACKEND_URL, VK_APP_ID } from '../../site/settings.ts'
import { Refused } from '../../writing/write.ts'
import { getClubIdFromUrl, setPendingClubId } from '../club-context.ts'
import { ownPage, readNextPage } from '../next-page.ts'
import { signInWithProof } from './vouched-sign-in.ts'

/** Without an application at VK, a page of the backend stands in for VK's own. */
const VK_PAGE = VK_APP_ID
  ? `https://oauth.vk.com/authorize?client_id=${VK_APP_ID}&response_type=code&v=5.131`
  : `${BACKEND_URL}/functions/v1/local-provider?provider=vk`

const SENT_STATE = 'vk_state'

const callbackAddress = () => getOwnAddress('/vk-callback')

function buildVkAuthUrl(state: string): string {
  const address = new URL(VK_PAGE)
  address.searchParams.set('redirect_uri', callbackAddress())
  address.searchParams.set('state', state)
  return address.href
}

/** Leaves for VK, which sends the browser back with a code and the same state. No page offers a button for it. */
export function startVkAuth() {
  const clubId = getClubIdFromUrl()
  setPendingClubId(clubId)
  const secret = crypto.getRandomValues(new Uint32Array(4)).join('')
  const state = JSON.stringify({ redirect: readNextPage(location.search) ?? '/', club_id: clubId, secret })
  sessionStorage.setItem(SENT_STATE, state)
  location.assign(buildVkAuthUrl(state))
}

/** The page that the person set out from; null for the front page, and for a state that is none of ours. */
export function readPageOfState(state: string): string | null {
  try {
    const page = ownPage(JSON.parse(state).redirect)
    return page === '/' ? null : page
  } catch {
    return null
  }
}

/** Signs in, and tells which club the person came from. */
export async function handleVkCallback(code: string, state: string): Promise<string | null> {
  // A link that somebody else prepared would sign its reader in to a stranger's account.
  const isOurs = state && state === sessionStorage.getItem(SENT_STATE)
  sessionStorage.removeItem(SENT_STATE)
  if (!isOurs) throw new Refused('Ошибка VK авторизации. Попробуйте ещё раз.')
  const clubId = JSON.parse(state).club_id ?? getClubIdFromUrl()
  const proof = { code, redirect_uri: callbackAddress() }
  const { club_context } = await signInWithProof('vk-auth', proof, clubId, readPageOfState(state))
  return club_context?.club_id ?? clubId
}
