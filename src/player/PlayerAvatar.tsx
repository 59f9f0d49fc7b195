import { pickAvatarByHash, resolveImageUrl } from '@/core/files/images.ts'
import { useMissingPictures } from '@/core/files/use-missing-pictures.ts'
import { firstLetter } from '@/ui/text/first-letter.ts'
import classes from './PlayerAvatar.module.css'

interface PlayerAvatarProps {
  player: { id: string; name: string; avatar_url: string | null } | null
  /** Pixels, or any length of CSS. */
  size?: number | string
  /** Who has chosen no picture has one of the application's portraits, always the same: faces are found quicker than letters. */
  drawn?: boolean
}

const COLOURS = 6

/** The sum of the id's characters: the same player keeps his colour on every screen. */
const colourOf = (id: string) => [...id].reduce((sum, sign) => sum + sign.charCodeAt(0), 0) % COLOURS

/** A player's picture, or his first letter while there is none to show. */
export function PlayerAvatar({ player, size = 40, drawn = false }: PlayerAvatarProps) {
  const [missing, noteMissing] = useMissingPictures()
  const id = player?.id ?? ''
  const chosen = player?.avatar_url && resolveImageUrl(player.avatar_url, id)
  const portrait = drawn && id && pickAvatarByHash(id)
  const picture = [chosen, portrait].find((address) => address && !missing.includes(address))
  const length = typeof size === 'number' ? `${size}px` : size
  return (
    <span
      className={classes.avatar}
      data-colour={colourOf(id)}
      style={{ width: length, height: length, fontSize: `calc(${length} * 0.45)` }}
      aria-hidden
    >
      {firstLetter(player?.name) || '?'}
      {picture && <img src={picture} alt="" loading="lazy" onError={() => noteMissing(picture)} />}
    </span>
  )
}
