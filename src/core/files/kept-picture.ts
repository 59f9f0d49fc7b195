import { callFunction } from '../backend/call-function.ts'
import { STORED_FILES } from './images.ts'

/** Whether a picture's address names another server than ours, from which pages load nothing. */
export const isElsewhere = (address: string) =>
  /^https?:\/\/[^/]/i.test(address) &&
  !address.includes(STORED_FILES) &&
  URL.canParse(address) &&
  new URL(address).origin !== location.origin

/** The address under which a picture can be shown: of one that stands elsewhere a copy is stored. */
export async function keepPicture(address: string): Promise<string> {
  if (!isElsewhere(address)) return address
  const kept = await callFunction<{ address: string }>('keep-pictures', { address }, { limitMs: 30_000 })
  return kept.address
}
