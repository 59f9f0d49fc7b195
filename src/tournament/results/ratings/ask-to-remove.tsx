import { List, Text } from '@mantine/core'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { countPlayerRecords, findOnlinePlay } from './corrections.ts'
import type { RatedPlayer } from './rated-players.ts'

export interface Removal {
  players: readonly RatedPlayer[]
  /** Out of this club or, without one, out of the system. */
  clubId?: string
  /** One of them, those who were ticked, or everybody. */
  extent: keyof typeof EXTENTS
}

const EXTENTS = {
  one: { title: 'Удалить игрока', action: 'Удалить навсегда' },
  chosen: { title: 'Удалить выбранных игроков', action: 'Удалить навсегда' },
  all: { title: 'Очистить весь список игроков', action: 'Очистить всё' },
}

/** Names what would be gone, and asks. */
export async function askToRemove({ players, clubId, extent }: Removal): Promise<boolean> {
  const question = { ...EXTENTS[extent], danger: true }
  const number = counted(players.length, PLAYERS)
  const name = players[0]?.name
  if (clubId) {
    const who = extent === 'one' ? `игрока ${name}` : number
    const text =
      extent === 'all'
        ? 'Это не новый сезон: клуб опустеет, останется его владелец. Рейтинги, роли и игры из прежних программ удалятся, аккаунты и результаты сохранятся. Вернуть игроков с их рейтингами можно здесь же в течение недели, роли — назначить заново.'
        : `Вы собираетесь убрать из клуба ${who}. Рейтинг и роль в клубе удалятся, аккаунты и результаты сохранятся.`
    return confirm({ ...question, text })
  }
  const intent = {
    one: `полностью удалить игрока ${name}`,
    chosen: `удалить ${number}`,
    all: 'полностью удалить всех игроков',
  }
  const [{ results, entries }, play] = await Promise.all([
    countPlayerRecords(players),
    findOnlinePlay(players),
  ])
  const text = (
    <>
      Вы собираетесь {intent[extent]} из рейтинговой системы. Это действие удалит:
      <List my="md" withPadding>
        <List.Item>
          {extent === 'one'
            ? 'Профиль игрока'
            : `${extent === 'all' ? 'Всех игроков' : 'Профили игроков'}: ${players.length}`}
        </List.Item>
        <List.Item>Все результаты турниров: {results}</List.Item>
        <List.Item>Всю историю изменений рейтинга</List.Item>
        <List.Item>Все регистрации на турниры: {entries}</List.Item>
        {play.length > 0 && (
          <List.Item>
            Места и фишки в онлайн-покере: {extent === 'one' ? play.join(', ') : play.length}
          </List.Item>
        )}
      </List>
      <Text component="strong" c="danger.4" fw={700}>
        Это действие необратимо!
      </Text>
    </>
  )
  return confirm({ ...question, text })
}
