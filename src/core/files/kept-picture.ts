import { safeLink } from '@/ui/text/safe-link.ts'
import { callFunction } from '../backend/call-function.ts'
import { STORED_FILES } from './images.ts'

/** Whether a picture's address names another server than ours, from which pages load nothing. */
export function isElsewhere(address: string) {
  const link = safeLink(address) ?? ''
  return /^http/.test(link) && !link.includes(STORED_FILES) && new URL(link).origin !== location.origin
}

/** The address under which a picture can be shown: of one that stands elsewhere a copy is stored. */
export async function keepPicture(address: string): Promise<string> {
  if (!isElsewhere(address)) return address
  const kept = await callFunction<{ address: string }>(
    'keep-pictures',
    { address: safeLink(address) },
    { limitMs: 30_000 },
  )
  return kept.address
}
