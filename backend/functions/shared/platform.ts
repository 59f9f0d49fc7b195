import { nameSites, SITE_NAMES, siteName } from '../../../src/core/site/platform-name.ts'
import { getSiteMode } from '../../../src/core/site/site-mode.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { visitorClient } from './client.ts'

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

/** What the site is called by now from which somebody writes or to which a link leads. */
export async function learnSiteName(address: string | null): Promise<string> {
  await learnPlatform()
  return siteName(address && URL.canParse(address) ? getSiteMode(new URL(address)) : 'platform')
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
