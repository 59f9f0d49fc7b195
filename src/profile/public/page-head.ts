import { resolveAvatarUrl } from '@/core/files/images.ts'
import { platformName } from '@/core/site/platform-name.ts'
import type { RankedPlayer } from '@/player/ranked-player.ts'
import { counted, TOURNAMENTS, VICTORIES } from '../../ui/text/format.ts'

/** How the page of a player introduces itself, in the browser and wherever its link is shared. */
export function describePlayerPage(player: RankedPlayer, origin: string) {
  const { id, name, avatar_url, elo_rating, games_played, wins } = player
  // Players choose their pictures, and an address may be none.
  const portrait = [resolveAvatarUrl(avatar_url, id), resolveAvatarUrl(null, id)].find((address) =>
    URL.canParse(address, origin),
  )
  return {
    title: `${name} — профиль игрока | ${platformName()}`,
    description: `Профиль ${name}: рейтинг ${elo_rating}, ${counted(games_played, TOURNAMENTS)}, ${counted(wins, VICTORIES)}.`,
    image: new URL(portrait ?? '', origin).href,
  }
}
