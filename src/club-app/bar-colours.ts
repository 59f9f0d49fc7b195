import { luminance } from '@mantine/core'
import { isColour } from '@/ui/theme/colour.ts'

/** Up to here the house's own quiet words and the club's accent can be read. */
const DARK = 0.02
/** Where black words are read better than white ones. */
const LIGHT = 0.18

/** The tab bar in the club's second colour, with words that can be read on it. */
export function barColours(background: string | null | undefined): Record<string, string> {
  if (!isColour(background)) return {}
  const brightness = luminance(background)
  const ink = brightness > LIGHT ? '#000' : '#fff'
  return { '--bar': background, ...(brightness > DARK && { '--bar-ink': ink }) }
}
