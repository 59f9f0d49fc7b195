/*
 * Reads the platform's name from the settings and hands it to `namePlatform`. Callers within two
 * seconds of a read's start share its promise, which resolves even when the read fails.
 */
import { namePlatform, PLATFORM_NAME } from '../../../src/core/site/platform-name.ts'
import { visitorClient } from './client.ts'

const KEPT_MS = 2000
const PATIENCE_MS = 1500

let answer = Promise.resolve()
let askedAt = 0

/** Before anything is written in the platform's name: how its operator calls it by now. */
export function learnPlatformName(): Promise<void> {
  if (Date.now() - askedAt < KEPT_MS) return answer
  // Set before the answer is there, so that calls arriving meanwhile join this read.
  askedAt = Date.now()
  answer = askPlatformName().catch((error) => console.warn('[Platform] its name could not be read:', error))
  return answer
}

async function askPlatformName() {
  const { data, error } = await visitorClient()
    .from('cms_settings')
    .select('setting_value')
    .eq('setting_key', PLATFORM_NAME)
    .abortSignal(AbortSignal.timeout(PATIENCE_MS))
    .maybeSingle()
  if (error) throw error
  namePlatform(data?.setting_value)
}
