import type { CSSProperties } from 'react'

/** The accent of clubs without a colour of their own. */
export const HOUSE_COLOUR = '#ff6b35'

/** A stored colour as styles may take it: anything else that was typed could load a picture from elsewhere. */
export const isColour = (text: string | null | undefined): text is string =>
  /^#[0-9a-f]{6}$/i.test(text ?? '')

/** For styles that know a thing's own colour as `--own`, and another where it has none. */
export const ownColour = (text: string | null | undefined) =>
  (isColour(text) ? { '--own': text } : undefined) as CSSProperties | undefined
