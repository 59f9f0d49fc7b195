/*
 * Gathers the state of a tournament's seating and the actions on it into one object for the views.
 * Entries are built into tables, and the break advice and proposals are worked out from those.
 * Most actions only propose a plan, which is shown over the stored seating; `store` sends it when
 * `useSeatingPlan` calls for that. Clearing the seating and ranking the players go to the panel's
 * actions directly.
 */
import { useMemo, useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import type { Message } from '@/core/writing/messages.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { isLive } from '../../record/statuses.ts'
import { useBigBlindToPlay } from '../../structures/queries.ts'
import type { SeatingBoard } from '../boards.ts'
import { isInPlay } from '../entries/entries.ts'
import type { Entry } from '../queries.ts'
import {
  analyzeBalance,
  applyBalanceMoves,
  assessTableBreaks,
  breakTable,
  computeBalanceMoves,
} from '../seats/balancing.ts'
import {
  canOpenTable,
  clearSeating,
  formFinalTable,
  getUnseatedPlayers,
  isDrawn,
  isFinalTableReady,
  seatAllPlayers,
  seatUnseatedPlayers,
  withSeatChanges,
} from '../seats/seating.ts'
import { buildSeatingTables, getOccupiedTables } from '../seats/seats.ts'
import { type PanelSettings, useEntryPanel } from '../use-entry-panel.tsx'
import type { BoardAction, BoardTexts } from './board-texts.ts'
import { isForAll, type SeatingPlan, toChanges, useSeatingPlan } from './use-seating-plan.ts'
import { useTableSize } from './use-table-size.ts'

export interface BoardSettings {
  board: SeatingBoard
  texts: BoardTexts
  panel: PanelSettings
}

/** How the tournament is ended, and whether that is being done. */
export type Ending = readonly [end: () => unknown, isEnding: boolean, ...unknown[]]

/**
 * A message is either plain text or a list of arguments for the toast.
 */
const say = (message: Message) => (typeof message === 'string' ? toast.info(message) : toast.info(...message))

/** A tournament's tables and everything that is done to them; the settings say which board it is. */
export function useSeatingBoard(
  tournament: Tables<'tournaments'>,
  entries: Entry[],
  { board, texts, panel: settings }: BoardSettings,
  ending?: Ending,
) {
  const [openedTables, setOpenedTables] = useState(0)
  const playing = entries.filter(isInPlay)
  const isSeated = playing.some((entry) => entry.seat_number)
  const hasUnseated = playing.some((entry) => !entry.seat_number)
  /** The tournament itself says it a moment later. */
  const [hasJustDrawn, setHasJustDrawn] = useState(false)
  // The local flag covers the time between storing a full seating and the tournament data showing
  // it. It counts only while somebody in play has a seat, so it can't keep an emptied board
  // looking drawn.
  const hasDraw = isDrawn(entries, tournament.players_per_table) || (hasJustDrawn && isSeated)
  const size = useTableSize(tournament.players_per_table, hasDraw)
  const { playersPerTable } = size

  const mayOpen = canOpenTable(playing.length, playersPerTable)
  // The number of the highest table opened by hand, ignored while there are too few players for
  // another table.
  const opened = mayOpen ? openedTables : 0

  const bigBlind = useBigBlindToPlay(tournament)

  // What `buildSeatingTables` needs besides the entries. With somebody unseated there have to be
  // tables enough for all in play: 19 players at 9 a table make at least 3, even if only 2 were
  // opened.
  const picture = useMemo(
    () => ({
      playersPerTable,
      view: board.view,
      bigBlind,
      lot: tournament.id,
      atLeast: Math.max(opened, hasUnseated ? Math.ceil(playing.length / playersPerTable) : 0),
    }),
    [playersPerTable, board, bigBlind, tournament.id, hasUnseated, opened, playing.length],
  )
  const tables = useMemo(() => buildSeatingTables(entries, picture), [entries, picture])
  /** Whoever has no seat may be the first at a table. */
  const tablesToSit = useMemo(
    () =>
      hasUnseated
        ? buildSeatingTables(entries, { ...picture, view: { ...picture.view, listsEmptyTables: true } })
        : tables,
    [hasUnseated, entries, picture, tables],
  )
  // Taken from the stored seating, so a proposed plan doesn't change it.
  const breaks = assessTableBreaks(tables)

  const panel = useEntryPanel(tournament, entries, settings, { tables: tablesToSit })
  const { actions } = panel

  // Sends a plan and answers whether it was stored. The figures for the success message are worked
  // out beforehand: how many players in play get a seat by these changes, and how full each
  // occupied table will be. A change without a seat number isn't counted.
  async function store(plan: SeatingPlan) {
    const changes = toChanges(plan)
    const seats = new Map(changes.map(({ player_id, seat_number }) => [player_id, seat_number]))
    const seated = {
      players: playing.filter(({ player_id }) => seats.get(player_id)).length,
      tableSizes: getOccupiedTables(buildSeatingTables(withSeatChanges(entries, changes), picture)).map(
        (table) => table.active_players,
      ),
    }
    const { done, failed } = texts.plans[plan.kind]
    // Both marks are set before the request and taken back below if it fails, so the board behaves
    // as drawn while the answer is awaited.
    size.markSent(true)
    if (isForAll(plan)) setHasJustDrawn(true)
    const words = { done: () => done(seated), failed }
    const isStored = await actions.assignSeats(
      plan.seen,
      changes,
      words,
      isForAll(plan) ? playersPerTable : undefined,
    )
    if (!isStored) {
      size.markSent(false)
      setHasJustDrawn(false)
    }
    return isStored
  }
  const { plan, propose, applyPlan, dropPlan } = useSeatingPlan(entries, playersPerTable, store)
  // A proposed plan is laid over the entries without touching them. Once it is stored, the tables
  // come from the entries again.
  const shownTables = useMemo(
    () =>
      plan && !plan.isStored
        ? buildSeatingTables(withSeatChanges(entries, toChanges(plan)), picture)
        : tables,
    [plan, entries, picture, tables],
  )

  const seatAll = () =>
    propose('seatAll', 'Новая рассадка', seatAllPlayers(entries, playersPerTable, Math.random))

  const boardActions: Record<BoardAction, () => unknown> = {
    reseat: seatAll,
    // Without changes there is nothing to propose, and a message says so instead.
    seatLate() {
      const changes = seatUnseatedPlayers(tables, entries, playersPerTable, board.lateSeating, Math.random)
      return changes.length ? propose('seatLate', 'Авто-рассадка', changes) : say(texts.allSeated)
    },
    // Compares the tables as stored. The analysis goes into the title of the plan, while the moves
    // decide whether there is a plan at all.
    balance() {
      const analysis = analyzeBalance(tables)
      const moves = computeBalanceMoves(tables, board.extraPlayers)
      if (!moves.length) return say(texts.balanced(getOccupiedTables(tables).length))
      const changes = applyBalanceMoves(moves, tables)
      if (texts.recommended) say(texts.recommended(changes.length))
      return propose('balance', texts.unbalanced(analysis), changes)
    },
    finalTable() {
      const changes = formFinalTable(entries, playersPerTable, Math.random)
      return changes && propose('finalTable', 'Финальный стол', changes)
    },
    openNewTable() {
      if (!mayOpen)
        return toast.error('Недостаточно игроков', 'Нужно больше игроков для открытия нового стола')
      // One above the highest number, not the count: tables 1, 2 and 4 lead to 5. The 0 makes the
      // first table 1, as the maximum of nothing would be -Infinity. Only local state changes;
      // nothing is sent.
      const number = Math.max(0, ...tables.map((table) => table.table_number)) + 1
      setOpenedTables(number)
      toast.success('Новый стол открыт', `Стол ${number} готов для игроков.`)
    },
    rankPlayers: () => actions.rankPlayers({ done: texts.ranked, failed: 'Не удалось пересчитать позиции' }),
    async clear() {
      const isSure = await confirm({
        title: 'Очистить рассадку?',
        text: 'Все игроки будут убраны со своих мест. Рассадку нужно будет делать заново. Отменить это можно только сразу после очистки.',
        action: 'Да, очистить',
        danger: true,
      })
      if (!isSure) return
      // Any plan was made for the seats that are about to be cleared, so it goes first. Declining
      // the question leaves both plan and seating alone.
      dropPlan()
      const words = { done: () => 'Рассадка очищена', failed: 'Не удалось очистить рассадку' }
      await actions.assignSeats(entries, clearSeating(entries), words)
    },
  }

  // Proposes to dissolve one table. If no changes can be made, the error gives the figures from
  // the break advice, or zeros for a table that has none.
  function proposeBreak(table: number) {
    const changes = breakTable(tables, table, Math.random)
    if (changes) return propose('breakTable', `Расформировать стол ${table}`, changes)
    const { playersToMove = 0, availableSeats = 0 } = breaks[table] ?? {}
    toast.error(...texts.cannotBreak(playersToMove, availableSeats))
  }

  // The panel is spread first, so a name given below wins over the panel's. `shownTables` and
  // `unseated` follow a proposed plan, while `tables`, `breaks` and `difference` stay with the
  // stored seating. `ending` is passed on only in a live tournament with one player left and at
  // least one eliminated.
  return {
    ...panel,
    texts,
    /** Once one player has outlasted the others. */
    ending:
      isLive(tournament.status) && playing.length === 1 && panel.lists.eliminated.length ? ending : undefined,
    playing,
    isSeated,
    isDrawn: hasDraw,
    playersPerTable,
    bigBlind,
    chooseTableSize: size.choose,
    tables,
    /** With the plan that is being looked at. */
    shownTables,
    unseated: getUnseatedPlayers(shownTables, entries),
    breaks,
    difference: analyzeBalance(tables).difference,
    isFinalReady: isFinalTableReady(playing.length, getOccupiedTables(tables), playersPerTable, board),
    canOpenTable: mayOpen,
    seatAll,
    breakTable: proposeBreak,
    boardActions,
    plan,
    applyPlan,
    dropPlan,
  }
}

export type Board = ReturnType<typeof useSeatingBoard>
