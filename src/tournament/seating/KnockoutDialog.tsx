/*
 * Asks who knocked a player out and passes the choice to the question's own callback. The parent
 * opens the dialog by giving a question and closes it by giving null. The last question is kept in
 * state for the words, while the possible knockers are worked out from the current entries on each
 * render and grouped by table for the select.
 */
import { Button, Group, Modal, Select, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import type { Tables } from '@/core/database.types.ts'
import { isKnockout } from '../structures/formats.ts'
import { type BountyTarget, getPossibleKnockers } from './knockouts.ts'
import type { Registration } from './queries.ts'
import { getTableNumber } from './seats.ts'

/** Who is to be named as the one who knocked this player out. */
export interface KnockoutQuestion {
  entry: Registration
  /** He buys back in and stays among the players. */
  isReentry: boolean
  /**
   * Null means that the dialog was cancelled or closed without a choice.
   */
  answer(knocker: Registration | null): void
}

interface KnockoutDialogProps {
  tournament: Tables<'tournaments'>
  entries: Registration[]
  targets: BountyTarget[]
  question: KnockoutQuestion | null
}

/** Of a larger field the others are found by name. */
const OFFERED = 100

const nameOf = (entry: Registration) => entry.player?.name ?? 'Без имени'

/** The knocker sat at the same table, so these players come first. */
function groupByTable(knockers: Registration[], { seat_number }: Registration, playersPerTable?: number) {
  // A player without a seat has no table, and the falsy seat is passed on as it is.
  const tableOf = (seat: number | null) => seat && getTableNumber(seat, playersPerTable)
  const table = tableOf(seat_number)
  const toOption = (entry: Registration) => ({ value: entry.id, label: nameOf(entry) })
  // Without the check on table, a player who has no seat would match all others without one, as
  // null equals null.
  const isNeighbour = (entry: Registration) => Boolean(table) && tableOf(entry.seat_number) === table
  const neighbours = knockers.filter(isNeighbour)
  // With no neighbours the options stay a flat list, which avoids an empty group and a heading
  // without a table number.
  if (!neighbours.length) return knockers.map(toOption)
  const others = knockers.filter((entry) => !isNeighbour(entry))
  // If two of five possible knockers sit at table 3, «Стол 3» holds those two and «Другие столы»
  // the other three.
  return [
    { group: `Стол ${table}`, items: neighbours.map(toOption) },
    { group: 'Другие столы', items: others.map(toOption) },
  ]
}

export function KnockoutDialog({ tournament, entries, targets, question }: KnockoutDialogProps) {
  const [knockerId, setKnockerId] = useState<string | null>(null)
  // The closing dialog keeps its words while it fades.
  const [last, setLast] = useState(question)
  // State is set during the render, so React starts over before the old words are painted; the
  // comparison ends the loop. Questions are compared by identity: the parent must keep the same
  // object while one is open, or the choice is reset.
  if (question && question !== last) {
    setLast(question)
    setKnockerId(null)
  }
  // Nothing has been asked yet. This return comes after the hooks, whose order must not change.
  if (!last) return null

  const { entry, isReentry, answer } = last
  const name = nameOf(entry)
  // A bounty is matched by player, not by entry id as the knockers are.
  const target = targets.find((one) => one.player_id === entry.player_id)
  const knockers = getPossibleKnockers(entries, entry.id)
  // The chosen id is looked up again on each render. If that player is no longer a possible
  // knocker, the select empties and the confirm button is disabled.
  const knocker = knockers.find((one) => one.id === knockerId)
  return (
    <Modal
      opened={Boolean(question)}
      onClose={() => answer(null)}
      title={isReentry ? '🥊 Кто выбил игрока? (Re-entry)' : '🥊 Кто выбил игрока?'}
    >
      <Stack>
        <Text>
          {isReentry
            ? `Игрок делает re-entry. Кто его выбил? ${name}.`
            : `Выберите игрока, который выбил ${name}.`}
        </Text>
        {isKnockout(tournament.tournament_format) && (
          <Text fw={700}>Баунти: {tournament.knockout_bounty ?? 0} RPS</Text>
        )}
        {target && (
          <Text fw={700}>
            🎯 Охота на {name}: {target.bounty_rps} RPS
          </Text>
        )}
        <Select
          label="Выбивший игрок"
          placeholder="Выберите игрока..."
          data={groupByTable(knockers, entry, tournament.players_per_table ?? undefined)}
          value={knocker?.id ?? null}
          onChange={setKnockerId}
          searchable
          limit={OFFERED}
          nothingFoundMessage="Такого игрока нет среди активных"
        />
        <Group justify="flex-end" gap="sm">
          <Button variant="default" onClick={() => answer(null)}>
            Отмена
          </Button>
          <Button disabled={!knocker} onClick={() => knocker && answer(knocker)}>
            {isReentry ? '🥊 Подтвердить и Re-entry' : '🥊 Подтвердить нокаут'}
          </Button>
        </Group>
      </Stack>
    </Modal>
  )
}
