/*
 * Lists a tournament's entrants in one of two forms: those still in, by their chips, or those who
 * are out, by their place and with their prize. While the tournament goes on, a choice above the
 * table switches between the two; once it is over, everybody is listed in the second form. The
 * average and the largest stack from findStacks feed the columns, where they set the tone of a
 * stack and find the chip leader.
 */
import { Badge, Group, Text } from '@mantine/core'
import { Crown } from 'lucide-react'
import { useMemo, useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { isOver } from '../../online-entry.ts'
import { formatWon } from '../../prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../queries.ts'
import { entrantName } from '../entrant-name.ts'
import { inBigBlinds } from '../standing.ts'
import { findStacks, isLeft } from './figures.ts'
import classes from './TournamentLobby.module.css'

interface TournamentLobbyPlayersTabProps {
  tournament: OnlineTournament
  entries: OnlineEntry[]
  /**
   * Whose row gets the badge for the viewer himself.
   */
  playerId: string | null
}

/**
 * Joins the digits of the table's name to the seat, which is counted from 0: a table whose name
 * holds 12 and seat_number 3 give T12-S4. The comparison with null matters, as a plain truth test
 * would lose seat 0.
 */
const seatOf = ({ table, seat_number }: OnlineEntry) =>
  table && seat_number !== null ? `T${table.name.replace(/\D/g, '')}-S${seat_number + 1}` : null

/**
 * Grades a stack by its share of the average, each bound belonging to the higher grade. With an
 * average of 1000, 1500 is large, 1000 good, 500 small and 499 tiny.
 */
const toneOf = (chips: number, average: number) => {
  // An empty stack gets no tone, and an average of 0 can't be divided by.
  if (!chips || !average) return undefined
  const share = chips / average
  return share >= 1.5 ? 'large' : share >= 1 ? 'good' : share >= 0.5 ? 'small' : 'tiny'
}

/** Those still in by their stacks; who is out by his place, and all of them once the tournament is over. */
export function TournamentLobbyPlayersTab(props: TournamentLobbyPlayersTabProps) {
  const { tournament, entries, playerId } = props
  const { big_blind } = tournament
  const { left, average, largest } = findStacks(entries)
  const hasEnded = isOver(tournament.status)
  const [shown, setShown] = useState<'in' | 'out'>('in')
  // The end of the tournament overrides the choice without touching the state, so a table left on
  // those still in changes over by itself.
  const kind = hasEnded ? 'out' : shown

  const columns = useMemo((): Column<OnlineEntry>[] => {
    // If several share the largest stack, the first in the entries is taken. The test against 0
    // keeps the crown from everybody while nobody has chips.
    const leader = entries.find((entry) => isLeft(entry) && entry.chips === largest && largest > 0)
    // Shared by both forms. The crown is given by identity, so the table has to hand the cells the
    // very objects from the entries, not copies.
    const name: Column<OnlineEntry> = {
      id: 'name',
      heading: 'Игрок',
      value: entrantName,
      cell: (entry) => (
        <>
          {entrantName(entry)}{' '}
          {entry === leader && <Crown className={classes.leader} size={16} aria-label="Чиплидер" />}{' '}
          {entry.player_id === playerId && (
            <Badge variant="filled" size="sm">
              Вы
            </Badge>
          )}
          {(entry.rebuys_count > 0 || entry.addons_count > 0) && (
            <Text span size="xs" c="dimmed">
              {' '}
              {entry.rebuys_count > 0 && `R×${entry.rebuys_count}`}{' '}
              {entry.addons_count > 0 && `A×${entry.addons_count}`}
            </Text>
          )}
        </>
      ),
    }
    if (kind === 'out')
      return [
        { id: 'place', heading: '#', isMark: true, value: (entry) => entry.finish_position },
        name,
        {
          id: 'prize',
          heading: 'Приз',
          isFigure: true,
          isMain: true,
          // The value stays a bare amount, and only the cell turns it into text, with a dash where
          // that text is empty.
          value: (entry) => entry.prize_amount,
          cell: (entry) => formatWon(tournament, entry) || '—',
        },
      ]
    // One more than the number of larger stacks still in, so equal stacks share a place: 3050, 900
    // and 900 are placed 1, 2 and 2. Each row goes through all entries again.
    const placeNow = ({ chips }: OnlineEntry) =>
      1 + entries.filter((other) => isLeft(other) && other.chips > chips).length
    return [
      { id: 'place', heading: '#', isMark: true, cell: placeNow },
      name,
      {
        id: 'chips',
        heading: 'Фишки',
        isFigure: true,
        isMain: true,
        value: ({ chips }) => chips,
        cell: ({ chips }) => (
          <span className={classes.stack} data-tone={toneOf(chips, average)}>
            {formatNumber(chips)}
          </span>
        ),
      },
      { id: 'bb', heading: 'BB', isFigure: true, value: ({ chips }) => inBigBlinds(chips, big_blind) },
      { id: 'table', heading: 'Стол', value: seatOf, cell: (entry) => seatOf(entry) ?? '—' },
    ]
  }, [tournament, entries, kind, average, largest, big_blind, playerId])

  // The key makes React build a new table when the form changes, so that nothing the old one held,
  // such as an order by a column that the other form lacks, is carried over.
  return (
    <DataTable
      key={kind}
      label="Игроки турнира"
      rows={hasEnded ? entries : entries.filter((entry) => isLeft(entry) === (kind === 'in'))}
      columns={columns}
      order={kind === 'in' ? { by: 'chips', isDescending: true } : { by: 'place' }}
      leading={(entry) => (
        <PlayerAvatar
          player={{
            id: entry.player_id,
            name: entrantName(entry),
            avatar_url: entry.player?.avatar_url ?? null,
          }}
          size={36}
        />
      )}
      searchedBy={(entry) => [entrantName(entry)]}
      filters={
        !hasEnded && (
          <Group>
            <Choices
              label="Кого показать"
              options={[
                { value: 'in', label: 'В игре', count: left },
                { value: 'out', label: 'Выбывшие', count: entries.length - left },
              ]}
              value={kind}
              onChange={setShown}
            />
          </Group>
        )
      }
      empty={<EmptyState title="Игроки не найдены" />}
    />
  )
}
