/*
 * Builds the question that precedes deleting players from the platform. The server first tells
 * what they own and which ids are concerned, online seats are looked up for those ids, and both
 * become the lists of what goes and what stays.
 */
import { List, Text } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { findOnlinePlay } from './corrections.ts'

export interface DeletedPlayer {
  id: string
  name: string
}

/** One of them, those who were ticked, or everybody. */
export const EXTENTS = {
  one: { title: 'Удалить игрока', action: 'Удалить навсегда' },
  chosen: { title: 'Удалить выбранных игроков', action: 'Удалить навсегда' },
  all: { title: 'Очистить весь список игроков', action: 'Очистить всё' },
}
/**
 * Taken from the keys, so a new extent needs its title and button text first.
 */
export type Extent = keyof typeof EXTENTS

/**
 * Gives `undefined` for `null`, which the callers avoid by checking the length first.
 */
const named = (names: readonly string[] | null) => names?.map((name) => `«${name}»`).join(', ')

/**
 * Asks before players are deleted from the platform, and names what they own and are in. Gives the ids that go, or false; refuses
 * where one heads a club. Rankings show somebody once whom several clubs have noted.
 */
export async function askToDelete(
  players: readonly DeletedPlayer[],
  extent: Extent,
  isRanking = false,
): Promise<string[] | false> {
  const asked = { p_player_ids: players.map(({ id }) => id), p_as_ranked: isRanking }
  const owned = await unwrap(backendClient.rpc('get_belongings', asked))
  // The server's ids, which may outnumber the rows when `isRanking` is set; everything after this
  // relies on them.
  const people = owned.people ?? []
  const play = await findOnlinePlay(people)

  const isOne = extent === 'one'
  const intent = {
    one: `полностью удалить игрока ${players[0]?.name}`,
    chosen: `удалить ${counted(players.length, PLAYERS)}`,
    all: 'полностью удалить всех игроков',
  }
  const profiles = isOne
    ? 'Профиль игрока'
    : `${extent === 'all' ? 'Всех игроков' : 'Профили игроков'}: ${players.length}`
  // Results and registrations are listed even at 0. The conditional lines turn falsy at zero or
  // when absent, and the filter drops them: 0 tickets leave no line. For a single administrator
  // the account isn't mentioned, because it stays.
  const gone = [
    isOne && owned.administrators?.length ? profiles : `${profiles}, с аккаунтом, контактами и фото`,
    `Все результаты турниров: ${owned.results}`,
    'Всю историю изменений рейтинга',
    `Все регистрации на турниры: ${owned.entries}`,
    owned.diamonds && `Алмазы: ${formatNumber(owned.diamonds)}`,
    owned.tickets && `Билеты на турниры: ${owned.tickets}`,
    owned.online_entries && `Входы в онлайн-турниры: ${owned.online_entries}`,
    play.length && `Места и фишки в онлайн-покере: ${isOne ? play.join(', ') : play.length}`,
    isOne && owned.clubs?.length && `Место в клубах: ${named(owned.clubs)}`,
  ].filter(Boolean)
  // Joined into one paragraph, of which only the first sentence is unconditional.
  const left = [
    'В турнирах и раздачах с другими вместо имени останется «Удалённый игрок».',
    owned.plays?.length &&
      `Фишки в ${owned.plays.length > 1 ? 'турнирах' : 'турнире'} ${named(owned.plays)} останутся в игре.`,
    owned.administrators?.length &&
      `Аккаунт администратора платформы сохранится: ${owned.administrators.join(', ')}.`,
  ].filter(Boolean)
  const isWanted = await confirm({
    ...EXTENTS[extent],
    danger: true,
    text: (
      <>
        Вы собираетесь {intent[extent]} из рейтинговой системы. Это действие удалит:
        <List my="md" withPadding>
          {gone.map((line) => (
            <List.Item key={String(line)}>{line}</List.Item>
          ))}
        </List>
        {left.join(' ')}
        <Text component="strong" display="block" mt="md" c="danger.4" fw={700}>
          Это действие необратимо!
        </Text>
      </>
    ),
  })
  // Callers must delete these ids, not those they passed in; a refusal gives `false`.
  return isWanted && people
}
