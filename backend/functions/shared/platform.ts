import { clubOfHost } from '../../../src/club/served-club.ts'
import { nameSites, SITE_NAMES, siteName } from '../../../src/core/site/platform-name.ts'
import { getClubSubdomain, getCustomDomain, getSiteMode } from '../../../src/core/site/site-mode.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient, visitorClient } from './client.ts'

const KEPT_MS = 2000
const PATIENCE_MS = 1500
const COOKIE_NOTICE = 'cookie_consent_enabled'

let answer = Promise.resolve()
let askedAt = Number.NEGATIVE_INFINITY
let isTellingOfCookies = false

/** Whether its operator wants visitors to be told; he does until he says otherwise. */
export const tellsOfCookies = () => isTellingOfCookies

/** What its operator has said of the platform by now: to be asked before anything is written in its name. */
export function learnPlatform(): Promise<void> {
  if (performance.now() - askedAt < KEPT_MS) return answer
  askedAt = performance.now()
  answer = askPlatform().catch((error) => console.warn('[Platform] its settings could not be read:', error))
  return answer
}

/**
 * What the site is called by now from which somebody writes or to which a link leads. A club's own names the club once that has
 * held a tournament, since its people may know nothing of the platform.
 */
export async function learnSiteName(address: string | null): Promise<string> {
  const place = address && URL.canParse(address) ? new URL(address) : null
  const [club] = await Promise.all([place && learnClubName(place), learnPlatform()])
  const site = siteName(place ? getSiteMode(place) : 'platform')
  return club ? `${club} (${site})` : site
}

/**
 * A club as it signs what strangers get. Whoever founds one must not lead them anywhere in the platform's name: a dot within a
 * word makes a link of it, and more digits than a year has may be a number to call. A short message has no room for long names.
 */
export const signAs = (club: string) =>
  club.length > 30 || /(\d\D*){5}/.test(club) ? null : club.replace(/\.(?=\S)/g, ' ')

async function learnClubName(place: URL): Promise<string | null> {
  const [subdomain, domain] = [getClubSubdomain(place), getCustomDomain(place)]
  if (!subdomain && !domain) return null
  const asked = serviceClient().rpc('find_signature', clubOfHost(subdomain, domain))
  const { data } = await asked.abortSignal(AbortSignal.timeout(PATIENCE_MS))
  return signAs(data ?? '')
}

async function askPlatform() {
  const settings = await unwrap(
    visitorClient()
      .from('cms_settings')
      .select('setting_key, setting_value')
      .in('setting_key', [...Object.values(SITE_NAMES), COOKIE_NOTICE])
      .abortSignal(AbortSignal.timeout(PATIENCE_MS)),
  )
  const values = new Map(settings.map(({ setting_key, setting_value }) => [setting_key, setting_value]))
  nameSites((key) => values.get(key))
  isTellingOfCookies = (values.get(COOKIE_NOTICE) ?? 'true') === 'true'
}
