/*
 * Lists the rated players of a club, or of the whole platform without a `clubId`, and lets them be
 * corrected one by one or removed in bulk. `useRatedPlayers` supplies the list for the totals, the
 * table and the removal buttons. The row menu opens the rating and rank dialogs or starts a reset;
 * removals from the menu, the ticked rows and the clear button go through the same `remove`, which
 * differs only by its `extent`. Resets and removals ask first and write after the answer, so a
 * refusal ends them quietly.
 */
import { Button, Group, Text } from '@mantine/core'
import { Trash2 } from 'lucide-react'
import { useCallback, useState } from 'react'
import { removedMembersKey, returnMembers } from '@/club/removed-members.ts'
import { useIsClubManager } from '@/core/session/own-clubs.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useHeadedClub } from '@/core/site/use-headed-club.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { RankBadge } from '@/player/ranks/RankBadge.tsx'
import { useNamedInClub } from '@/player/search/club-names.ts'
import { NameApart } from '@/player/search/NameApart.tsx'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { AdjustRating } from './AdjustRating.tsx'
import { AssignRank } from './AssignRank.tsx'
import { askToRemove, type Removal } from './ask-to-remove.tsx'
import { countPlayerRecords, removePlayers, resetPlayerStats } from './corrections.ts'
import { PlayerMenu } from './PlayerMenu.tsx'
import { ReturnRemoved } from './ReturnRemoved.tsx'
import { describeRatedPlayers, type RatedPlayer, rankOf, useRatedPlayers } from './rated-players.ts'

/**
 * Kept outside the component so that the table gets the same array on each render. Rows carry
 * `clubName` besides the player's own fields; the search matches it together with the name.
 */
const COLUMNS: Column<RatedPlayer & { clubName: string | undefined }>[] = [
  { id: 'player', heading: 'Игрок', value: ({ name }) => name, cell: NameApart },
  {
    id: 'rank',
    heading: 'Ранг',
    // The badge shows whatever `rankOf` gives, and the dimmed label appears only if a rank has
    // been set by hand.
    cell: (player) => (
      <Group gap="sm" wrap="nowrap">
        <RankBadge rank={rankOf(player)} />
        {player.manual_rank && (
          <Text size="sm" c="dimmed">
            Ручной
          </Text>
        )}
      </Group>
    ),
  },
  {
    id: 'rating',
    heading: 'Рейтинг',
    isFigure: true,
    isMain: true,
    // The raw number stays in `value`; only `cell` turns it into text.
    value: ({ elo_rating }) => elo_rating,
    cell: ({ elo_rating }) => formatNumber(elo_rating),
  },
  { id: 'games', heading: 'Игр', isFigure: true, value: ({ games_played }) => games_played },
  { id: 'wins', heading: 'Побед', isFigure: true, value: ({ wins }) => wins },
]

const showAvatar = (player: RatedPlayer) => <PlayerAvatar player={player} size={36} />

/** The players of a club or, without one, of the platform, with what can be corrected about them. */
export function RatedPlayers({ clubId }: { clubId?: string }) {
  const query = useRatedPlayers(clubId)
  // Until the query has data this is an empty list, which keeps the clear button disabled and the
  // totals computable.
  const players = query.data ?? []
  const rows = useNamedInClub(clubId, query.data)
  const { isAdmin } = useAuth()
  // Decides on the tick boxes, the menu's removal entry, the clear button and the way back for
  // removed members.
  const mayRemove = useIsClubManager(clubId)
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set())
  // Derived from the current list instead of being stored, so a ticked id that is no longer listed
  // is ignored: with three ticked and one gone after a reload, the button says 2 and sends 2.
  const chosen = players.filter(({ id }) => ticked.has(id))
  // `open` is taken out by itself because the rest object is new on every render; as a dependency
  // of `actions` it would rebuild that callback each time.
  const { open: openRating, ...rating } = useDialog<RatedPlayer>('rating')
  const { open: openRank, ...rank } = useDialog<RatedPlayer>('rank')

  // Gives the player's name only if the reset was confirmed and the server reports more than zero;
  // otherwise it gives `false`, and `done` then has nothing to announce.
  const [reset] = useWrite(
    async (player: RatedPlayer) => {
      // Counted before asking, because the question states the number. The same number goes to
      // `resetPlayerStats`, so what is reset matches what was agreed to.
      const { results } = await countPlayerRecords([player], clubId)
      const isWanted = await confirm({
        title: 'Сбросить статистику',
        text: `Это действие сбросит рейтинг игрока ${player.name} к начальному значению (100) и обнулит статистику игр. Это действие нельзя отменить. ${results ? `Результаты турниров (${results}) останутся в истории, но в рейтинг больше не войдут.` : ''}`,
        action: 'Сбросить',
        danger: true,
      })
      return isWanted && (await resetPlayerStats(player, results, clubId)) > 0 && player.name
    },
    {
      done: (name) =>
        name
          ? ['Статистика сброшена', `Статистика игрока сброшена к начальным значениям: ${name}`]
          : undefined,
      failed: 'Ошибка сброса',
    },
  )

  // The empty fallback only satisfies the type: `done` below calls `offerBack` only when there is
  // a `clubId`.
  const offerBack = useOfferBack((ids: string[]) => returnMembers(clubId ?? '', ids), {
    done: 'Игроки снова в клубе',
    failed: 'Не удалось вернуть игроков',
    reloads: [removedMembersKey(clubId)],
  })
  const leadToClub = useHeadedClub()
  // The parameter `players` hides the outer list: here it is just those to be removed, be it one,
  // the ticked ones or all.
  const [remove] = useWrite(
    async (players: readonly RatedPlayer[], extent: Removal['extent']) => {
      // Asking and removing share one promise, so that an error from either, such as a `Refused`,
      // passes through `leadToClub` before it is thrown on.
      const send = async () => {
        const gone = await askToRemove({ players, clubId, extent })
        // Sends the ids that the question gave back, not those of the rows: on the platform
        // `askToDelete` takes them from the server's answer.
        return gone && (await removePlayers(gone, clubId))
      }
      const removed = await send().catch((error) => {
        throw leadToClub(error)
      })
      // `removePlayers` throws when the count is zero, so a falsy value here means that the
      // question was declined.
      if (!removed) return null
      // In a club the server's count holds, since the owner and some staff may stay. On the
      // platform the rows are counted, because one row may stand for several ids: three rows that
      // resolve to five ids are announced as 3.
      const count = clubId ? removed : players.length
      // Unticks just the players of this removal. Working from `before` keeps ticks that were
      // changed while the question was open, and removing one from the menu leaves the others
      // ticked.
      setTicked((before) => new Set([...before].filter((id) => !players.some((player) => player.id === id))))
      return { count, extent, name: players[0]?.name, ids: players.map(({ id }) => id) }
    },
    {
      isUndoable: true,
      // The messages are chosen in order: everybody on the platform, then several players, then a
      // single one. The order matters, as `all` in a club has to fall through to the second case
      // to get its count and its way back.
      done(removed) {
        if (!removed) return undefined
        const { count, extent, name, ids } = removed
        if (extent === 'all' && !clubId)
          return ['Список очищен', 'Все игроки и связанные данные удалены из системы']
        // Only a removal from a club can be taken back; deletion from the platform gets no such
        // offer.
        const back = clubId ? offerBack(ids) : undefined
        if (extent !== 'one') return ['Игроки удалены', `Удалено ${counted(count, PLAYERS)}`, back]
        return clubId
          ? ['Игрок удалён из клуба', `Игрок ${name} удалён из клуба (аккаунт сохранён)`, back]
          : ['Игрок удален', `Игрок ${name} и вся связанная информация удалены из системы`]
      },
      failed: 'Ошибка удаления',
      reloads: [removedMembersKey(clubId)],
    },
  )

  // Entries that the viewer may not use are passed as `undefined`: the rank for those who aren't
  // administrators, the removal for those who don't manage the club.
  const actions = useCallback(
    (player: RatedPlayer) => (
      <PlayerMenu
        player={player}
        onAdjust={openRating}
        onRank={isAdmin ? openRank : undefined}
        onReset={reset}
        onRemove={mayRemove ? (player) => remove([player], 'one') : undefined}
      />
    ),
    [openRating, openRank, isAdmin, mayRemove, reset, remove],
  )

  // Both dialogs look their player up in the current list, and their forms are rendered only while
  // this gives one.
  const adjusted = asListed(players, rating.subject)
  const ranked = asListed(players, rank.subject)
  // Covers the whole loaded list, whatever is typed into the table's search.
  const { averageRating, games } = describeRatedPlayers(players)
  return (
    <>
      <Figures
        items={[
          ['Всего игроков', formatNumber(players.length)],
          ['Средний рейтинг', formatNumber(averageRating)],
          ['Всего игр', formatNumber(games)],
        ]}
      />
      <SectionHeading
        level={3}
        title="Ручная корректировка рейтингов"
        caption="Изменение рейтингов с указанием причины"
      >
        {chosen.length > 0 && (
          <Button
            variant="light"
            color="danger"
            leftSection={<Trash2 size={18} />}
            onClick={() => remove(chosen, 'chosen')}
          >
            Удалить отмеченные ({chosen.length})
          </Button>
        )}
        <Button
          variant="default"
          leftSection={<Trash2 size={18} />}
          disabled={!mayRemove || !players.length}
          title={mayRemove ? undefined : 'Игроков исключают владелец клуба и администраторы'}
          onClick={() => remove(players, 'all')}
        >
          Очистить весь список
        </Button>
        {clubId && mayRemove && <ReturnRemoved clubId={clubId} />}
      </SectionHeading>
      <DataTable
        label="Рейтинги игроков"
        rows={rows}
        query={query}
        failed="Не удалось загрузить список игроков"
        columns={COLUMNS}
        order={{ by: 'rating', isDescending: true }}
        leading={showAvatar}
        searchedBy={({ name, clubName }) => [name, clubName]}
        selection={mayRemove ? [ticked, setTicked] : undefined}
        actions={actions}
        staysPut=""
        empty={<EmptyState title="Нет игроков для отображения" />}
      />
      <EditorDialog
        opened={rating.isOpen}
        onClose={rating.close}
        size="md"
        title="Корректировка рейтинга"
        text={`Изменение рейтинга игрока ${adjusted?.name}`}
      >
        {adjusted && <AdjustRating player={adjusted} clubId={clubId} onClose={rating.close} />}
      </EditorDialog>
      <EditorDialog
        opened={rank.isOpen}
        onClose={rank.close}
        size="md"
        title="Назначение ранга"
        text={`Назначьте иерархический ранг игроку ${ranked?.name}. При назначении все достижения до этого уровня будут считаться разблокированными.`}
      >
        {ranked && <AssignRank player={ranked} onClose={rank.close} />}
      </EditorDialog>
    </>
  )
}
