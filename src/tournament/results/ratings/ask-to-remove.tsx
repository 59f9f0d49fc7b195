import { List, Text } from '@mantine/core'
import { confirm } from '@/ui/confirm.tsx'
import { counted, PLAYERS } from '@/ui/format.ts'
import { countPlayerRecords } from './corrections.ts'
import type { RatedPlayer } from './rated-players.ts'

interface Removal {
  players: readonly RatedPlayer[]
  /** Out of this club or, without one, out of the system. */
  clanId?: string
  title: string
  action: string
}

/** Names what would be gone, and asks. */
export async function askToRemove({ players, clanId, title, action }: Removal): Promise<boolean> {
  const who = players.length === 1 ? `игрока ${players[0]?.name}` : counted(players.length, PLAYERS)
  if (clanId) {
    const text = `Вы собираетесь убрать из клуба ${who}. Рейтинг в клубе удалится, аккаунты и результаты сохранятся.`
    return confirm({ title, text, action, danger: true })
  }
  const { results, entries } = await countPlayerRecords(players)
  const text = (
    <>
      Вы собираетесь полностью удалить {who} из рейтинговой системы. Это действие удалит:
      <List my="md" withPadding>
        <List.Item>
          {players.length === 1 ? 'Профиль игрока' : `Профили игроков: ${players.length}`}
        </List.Item>
        <List.Item>Все результаты турниров: {results}</List.Item>
        <List.Item>Всю историю изменений рейтинга</List.Item>
        <List.Item>Все регистрации на турниры: {entries}</List.Item>
      </List>
      <Text component="strong" c="danger.4" fw={700}>
        Это действие необратимо!
      </Text>
    </>
  )
  return confirm({ title, text, action, danger: true })
}
