/*
 * Draws a small sample of the mini app's head from the values being edited, with zeros for its
 * figures.
 */
import type { CSSProperties } from 'react'
import { resolveImageUrl } from '@/core/files/images.ts'
import { isElsewhere } from '@/core/files/kept-picture.ts'
import classes from './MiniAppPreview.module.css'
import type { Club } from './use-telegram-settings.ts'

type MiniAppPreviewProps = Pick<Club, 'name'> &
  Record<'logo_url' | 'primary_color' | 'secondary_color', string>

/** The head of the club's mini app, with the logo and the colours that are being chosen. */
export function MiniAppPreview(props: MiniAppPreviewProps) {
  // The primary colour is passed as a CSS variable for the stylesheet to use, the secondary one
  // directly as the background. The cast below is needed because CSSProperties doesn't know custom
  // properties.
  const { name, logo_url, primary_color, secondary_color: background } = props
  // False for a picture that isElsewhere reports, so it isn't loaded from there; the 🎰 mark is
  // shown instead.
  const logo = !isElsewhere(logo_url) && resolveImageUrl(logo_url)
  return (
    <figure
      className={classes.preview}
      aria-label="Предпросмотр"
      style={{ '--primary': primary_color, background } as CSSProperties}
    >
      {logo ? <img src={logo} alt="" /> : <span className={classes.mark}>🎰</span>}
      <div>
        <strong>{name || 'Клуб'}</strong>
        <span className={classes.kind}>Покерный клуб</span>
      </div>
      <dl>
        {['Игроки', 'Турниры', 'Рейтинг'].map((figure) => (
          <div key={figure}>
            <dt>{figure}</dt>
            <dd>0</dd>
          </div>
        ))}
      </dl>
    </figure>
  )
}
