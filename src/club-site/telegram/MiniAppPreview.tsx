import type { CSSProperties } from 'react'
import { resolveImageUrl } from '@/core/files/images.ts'
import classes from './MiniAppPreview.module.css'
import type { Club } from './use-telegram-settings.ts'

interface MiniAppPreviewProps {
  club: Club
  primary: string
  background: string
}

/** The head of the club's mini app in the colours that are being chosen. */
export function MiniAppPreview({ club, primary, background }: MiniAppPreviewProps) {
  const logo = resolveImageUrl(club.logo_url)
  return (
    <figure
      className={classes.preview}
      aria-label="Предпросмотр"
      style={{ '--primary': primary, background } as CSSProperties}
    >
      {logo ? <img src={logo} alt="" /> : <span className={classes.mark}>🎰</span>}
      <div>
        <strong>{club.name || 'Клуб'}</strong>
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
