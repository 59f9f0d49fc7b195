/*
 * Turns a tournament and its entries into rows for four kinds of export: registrations, results,
 * seating and money. A caller finds a member of EXPORTS by its kind, hands its rows method the
 * tournament, the entries and the map that tells namesakes apart, and names the file with
 * exportName. The entries passed in are not reordered or changed, so one list can serve all four.
 * Prices and the grand total come from the tournament's money functions and are not worked out
 * again here.
 */
import dayjs from 'dayjs'
import type { Tables } from '@/core/backend/database.types.ts'
import type { CsvRow } from '@/core/files/csv.ts'
import { groupBy } from '@/core/group-by.ts'
import { sum } from '@/core/sum.ts'
import { addonFee, entryFee, reentryFee } from '@/tournament/record/fields.ts'
import { entryRevenue, type PaidEntry, pricesOf } from '@/tournament/record/money.ts'
import { getSeatAtTable, getTableNumber } from '@/tournament/seating/seats/seats.ts'

type Tournament = Pick<
  Tables<'tournaments'>,
  | 'name'
  | 'participation_fee'
  | 'buy_in'
  | 'reentry_fee'
  | 'rebuy_cost'
  | 'additional_fee'
  | 'addon_cost'
  | 'starting_chips'
  | 'players_per_table'
>

/**
 * What the exports read of an entry, on top of what PaidEntry needs for pricing. The player may be
 * null, and then the name and rating cells have no value.
 */
interface ExportedEntry extends PaidEntry {
  player_id: string
  status: string | null
  chips: number | null
  reentries: number | null
  additional_sets: number | null
  seat_number: number | null
  final_position: number | null
  player: { name: string; elo_rating: number } | null
}

/**
 * Player id to the distinguishing text. With an empty map the column is left out of the rows
 * altogether; otherwise a player missing from it gets an empty cell, so the columns stay equal.
 */
type Apart = ReadonlyMap<string, string>

/** One of the files, as rows under their headings. */
export interface Export {
  /** Part of the file's name. */
  kind: 'registrations' | 'results' | 'seating' | 'financial'
  label: string
  done: string
  /** Said when there is nothing to write. */
  nothing: string
  /** All have the columns of the first. `apart` tells players of one name from each other. */
  rows: (tournament: Tournament, entries: readonly ExportedEntry[], apart: Apart) => CsvRow[]
}

/**
 * A status not listed here, null included, is written as Зарегистрирован.
 */
const STATUSES: Record<string, string> = { playing: 'Активен', eliminated: 'Выбыл' }

/** The last column, where it is needed: a name alone stays what an import knows. */
const tellApart = ({ player_id }: ExportedEntry, apart: Apart) =>
  apart.size ? { Отличие: apart.get(player_id) ?? '' } : {}

/**
 * Splits a running seat number into table and place: with eight to a table, seat 9 is table 2,
 * place 1. A null size is passed on as undefined, the value of an omitted argument.
 */
const seatOf = (seat: number, { players_per_table }: Tournament) => {
  const size = players_per_table ?? undefined
  return { table: getTableNumber(seat, size), seat: getSeatAtTable(seat, size) }
}

export const EXPORTS: Export[] = [
  {
    kind: 'registrations',
    label: 'Список регистраций',
    done: 'Список регистраций экспортирован',
    nothing: 'Нет данных для экспорта',
    rows(tournament, entries, apart) {
      // Decided for the whole list before a row is built, because the first row sets the columns:
      // a single ticket gives all rows the column, empty for entries without one.
      const hasTickets = entries.some(({ ticket_id }) => ticket_id)
      return entries.map((entry, index) => {
        // Both null and 0 are taken as no seat and give a dash.
        const place = entry.seat_number ? seatOf(entry.seat_number, tournament) : null
        return {
          '№': index + 1,
          Имя: entry.player?.name,
          Статус: STATUSES[entry.status ?? ''] ?? 'Зарегистрирован',
          Фишки: entry.chips,
          'Re-entry': entry.reentries,
          'Add-on': entry.additional_sets,
          'Стол-Место': place ? `Стол ${place.table}-${place.seat}` : '—',
          RPS: entry.player?.elo_rating,
          ...(hasTickets && { Билет: entry.ticket_id ? 'да' : '' }),
          ...tellApart(entry, apart),
        }
      })
    },
  },
  {
    kind: 'results',
    label: 'Результаты',
    done: 'Результаты экспортированы',
    nothing: 'Нет результатов для экспорта',
    // Entries without a final place are left out, so the list may be shorter than the field.
    // filter returns a new array, which lets sort work in place without reordering the caller's
    // entries.
    rows: (_, entries, apart) =>
      entries
        .filter(({ final_position }) => final_position)
        .sort((a, b) => Number(a.final_position) - Number(b.final_position))
        .map((entry) => ({
          Место: entry.final_position,
          Имя: entry.player?.name,
          'Re-entry': entry.reentries,
          'Add-on': entry.additional_sets,
          RPS: entry.player?.elo_rating,
          ...tellApart(entry, apart),
        })),
  },
  {
    kind: 'seating',
    label: 'Схема рассадки',
    done: 'Схема рассадки экспортирована',
    nothing: 'Нет данных рассадки',
    // An eliminated player may still have a seat_number, so the status is checked too. In the BB
    // column 15,000 chips from a starting stack of 10,000 give 150, and null chips count as 0.
    rows: (tournament, entries, apart) =>
      entries
        .filter(({ seat_number, status }) => seat_number && status !== 'eliminated')
        .sort((a, b) => Number(a.seat_number) - Number(b.seat_number))
        .map((entry) => {
          const { seat_number, player, chips } = entry
          const { table, seat } = seatOf(Number(seat_number), tournament)
          return {
            Стол: table,
            Место: seat,
            Имя: player?.name,
            Фишки: chips,
            // In per cent of the starting stack.
            BB: Math.round(((chips ?? 0) / tournament.starting_chips) * 100),
            ...tellApart(entry, apart),
          }
        }),
  },
  {
    kind: 'financial',
    label: 'Финансовый отчёт',
    done: 'Финансовый отчёт экспортирован',
    nothing: 'Нет данных для экспорта',
    // Writes one row per category and price: re-entries sold at 700 and 900 make two rows of one.
    // Apart from tickets, a category with no sales still gets a row, with count 0 at the current
    // fee.
    rows(tournament, entries) {
      // Without this, an empty list would still produce the zero rows and a total, and would not
      // look like nothing to write.
      if (!entries.length) return []
      const tickets = entries.filter(({ ticket_id }) => ticket_id)
      // Holds one result per entry in the same order. The ticket check below finds its entry by
      // index, so this list must not be filtered or sorted before that.
      const prices = entries.map((entry) => pricesOf(tournament, entry))
      /** A line for each price at which it was sold. */
      const lines = (name: string, fee: number, paid: readonly number[]) =>
        [...(paid.length ? groupBy(paid, (price) => price) : [[fee, []] as const])].map(([price, sold]) => ({
          Категория: name,
          Количество: sold.length,
          Ставка: price,
          Сумма: sum(sold),
        }))
      // Ticket holders are left out here and counted in their own row at price 0. Their re-entries
      // and add-ons still go into the rows further down.
      const entryPrices = prices.flatMap(({ entry }, index) => (entries[index]?.ticket_id ? [] : entry))
      return [
        ...lines('Регистрации', entryFee(tournament), entryPrices),
        ...(tickets.length
          ? lines(
              'Входы по билетам',
              0,
              tickets.map(() => 0),
            )
          : []),
        ...lines(
          'Re-entry',
          reentryFee(tournament),
          prices.flatMap(({ reentries }) => reentries),
        ),
        ...lines(
          'Add-on',
          addonFee(tournament),
          prices.flatMap(({ addons }) => addons),
        ),
        { Категория: 'ИТОГО', Сумма: entryRevenue(tournament, entries).total },
      ]
    },
  },
]

/**
 * The day is taken in the time zone of the running process. The tournament's name goes in
 * unchanged, and no extension is added.
 */
export const exportName = ({ name }: Tournament, kind: Export['kind'], now: Date) =>
  `${name}_${kind}_${dayjs(now).format('YYYY-MM-DD')}`
