/*
 * Draws two mock-ups from plain props: a search result and a link card. Neither loads nor stores
 * club data; the card alone keeps state, to remember that its picture failed to load.
 */
import { ImageOff } from 'lucide-react'
import { useState } from 'react'
import { safeLink } from '@/ui/safe-link.ts'
import classes from './previews.module.css'

interface PreviewProps {
  title: string
  address: string
  description: string
}

/** A page among the results of a search. */
export const SearchPreview = ({ title, address, description }: PreviewProps) => (
  <div className={classes.result}>
    <b>{title}</b>
    <small>{address}</small>
    <p>{description}</p>
  </div>
)

/** A link as messengers show it. */
export function LinkPreview({ picture, title, address, description }: PreviewProps & { picture: string }) {
  const [isBroken, setIsBroken] = useState(false)
  // Falsy after a loading error or when safeLink gives nothing back, and the icon then takes the
  // picture's place. The page's own address is passed along as the second argument, since a
  // picture may be given as a path such as '/card.png'.
  const source = !isBroken && safeLink(picture, location.href)
  return (
    <div className={classes.link}>
      <div className={classes.picture}>
        {source ? (
          <img src={source} alt="" onError={() => setIsBroken(true)} />
        ) : (
          <ImageOff size={32} aria-hidden />
        )}
      </div>
      <div className={classes.result}>
        <small>{address.replace(/^https?:\/\//, '')}</small>
        <b>{title}</b>
        <p>{description}</p>
      </div>
    </div>
  )
}
