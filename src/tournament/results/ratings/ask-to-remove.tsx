import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { askToDelete, type DeletedPlayer, EXTENTS, type Extent } from './ask-to-delete.tsx'

export interface Removal {
  players: readonly DeletedPlayer[]
  /** Out of this club or, without one, out of the system. */
  clubId?: string
  extent: Extent
}

/** Names what would be gone, and asks. Gives the ids of who goes, or false. */
export async function askToRemove({ players, clubId, extent }: Removal): Promise<string[] | false> {
  if (!clubId) return askToDelete(players, extent, true)
  const who = extent === 'one' ? `игрока ${players[0]?.name}` : counted(players.length, PLAYERS)
  const text =
    extent === 'all'
      ? 'Это не новый сезон: клуб опустеет, останется его владелец. Рейтинги, роли и игры из прежних программ удалятся, аккаунты и результаты сохранятся. В течение недели игроков с их рейтингами можно вернуть здесь же, роли — назначить заново. Потом удалятся и контакты, которые записал клуб.'
      : `Вы собираетесь убрать из клуба ${who}. Рейтинг и роль в клубе удалятся, аккаунты и результаты сохранятся, контакты, которые записал клуб, удалятся через неделю.`
  return (await confirm({ ...EXTENTS[extent], danger: true, text })) && players.map(({ id }) => id)
}
