import { type ReactNode, useState } from 'react'
import { ownColour } from '../theme/colour.ts'
import classes from './Poster.module.css'

interface PosterProps {
  picture?: string | null
  /** Fills the place of a picture that is missing or can't be loaded. */
  colour?: string | null
  /** Marks at the upper edge: some at the left, some at the right. */
  top?: ReactNode
  children: ReactNode
}

/** A picture with words on it, for what is shown one at a time. Its title is a `PressArea`. */
export function Poster({ picture, colour, top, children }: PosterProps) {
  const [broken, setBroken] = useState<string>()
  return (
    <article className={classes.poster} style={ownColour(colour)}>
      {picture && picture !== broken && (
        <img
          className={classes.picture}
          src={picture}
          alt=""
          loading="lazy"
          onError={() => setBroken(picture)}
        />
      )}
      {top && <div className={classes.top}>{top}</div>}
      {children}
    </article>
  )
}
