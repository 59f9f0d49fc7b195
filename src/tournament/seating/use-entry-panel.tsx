import { useCallback, useMemo, useRef, useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { sum } from '@/core/sum.ts'
import { useSame } from '@/core/use-same.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { findField } from '../record/attendance.ts'
import type { EntryViewer } from '../record/entry-windows.ts'
import { addonChips, addonCount, freePlaces, reentryCount, termsOf } from '../record/fields.ts'
import { allowsReentry } from '../record/formats.ts'
import { isFinished, isLive } from '../record/statuses.ts'
import { usePaidPlaces } from '../structures/queries.ts'
import { useEntryActions } from './actions.ts'
import { MoveDialog } from './board/MoveDialog.tsx'
import { findMeant, useRead } from './entries/changed-here.ts'
import { hasRequest, isInPlay, isSeatedLater } from './entries/entries.ts'
import { groupEntries } from './entries/entry-lists.ts'
import { nameEntries } from './entries/entry-names.ts'
import type { ActOnEntry } from './entries/RowButtons.tsx'
import { type PanelRowActions, type Sales, salesOf } from './entries/row-actions.ts'
import type { EntryRules } from './entry-context.ts'
import { useKnockouts } from './knockouts/use-knockouts.tsx'
import type { Entry } from './queries.ts'
import type { OpenName } from './register/registration-lists.ts'
import { isDrawn } from './seats/seating.ts'
import type { SeatingTable } from './seats/seats.ts'

/** What sets a panel apart from the others that do the same work. */
export interface PanelSettings extends EntryRules {
  /** Decides when entries are sold. */
  viewer: EntryViewer
  rowActions: (sales: Sales) => PanelRowActions
  /** The rows of those in play say in letters where somebody sits and what he has bought. */
  hasShortRows?: boolean
  /** Heads the sum of what somebody in play has bought. */
  boughtLabel?: string
  /** Who asks for a re-entry and an add-on gets one answer to both. */
  answersBothAtOnce?: boolean
  /** Heads the list of what players ask for. */
  requestsTitle?: string
  /** What removing an entry means, asked before it is done. */
  removalText: (name: string, isPlaying: boolean) => string
  removalTitle?: (name: string) => string
}

interface PanelParts {
  /** The panel shows the tables: players move between them. */
  tables?: SeatingTable[]
  /** After an elimination, with the place and how many there still are. */
  onEliminated?: (entry: Entry, place: number, remaining: number) => void
}

/** A tournament's entries with everything that a panel does to them. */
export function useEntryPanel(
  tournament: Tables<'tournaments'>,
  entries: Entry[],
  settings: PanelSettings,
  parts: PanelParts = {},
) {
  const current = useRef({ tournament, entries, settings, parts })
  current.current = { tournament, entries, settings, parts }
  const actions = useEntryActions(tournament, settings)
  const read = useRead(entries)
  const { eliminate, change, confirmRequests, dialog } = useKnockouts(
    tournament,
    entries,
    actions,
    settings.viewer === 'club',
  )
  const { status, started_at } = tournament
  const lists = useMemo(
    () => ({
      ...groupEntries(entries),
      /** Who waits for an answer, in play or not. */
      requesting: entries.filter((entry) => hasRequest(entry, { status, started_at })),
      /** Who was told to wait for a seat until he comes. */
      seatedLater: entries.filter((entry) => isSeatedLater(entry, { status, started_at })),
    }),
    [entries, status, started_at],
  )
  const paidPlaces = usePaidPlaces(tournament.id, findField(tournament.status, entries).length)
  const [movingId, setMovingId] = useState<string | null>(null)
  /** Whoever is entered while the others play can sit down at once. */
  const takesLatecomers = isLive(tournament.status) && isDrawn(entries, tournament.players_per_table)

  const sales = useSame(salesOf(tournament, settings.viewer, entries))
  /** Places stand: nobody enters a tournament that is over, or comes back into it. */
  const isOver = isFinished(tournament.status)
  const rowActions = useMemo(() => {
    const rowActions = settings.rowActions(sales)
    if (!isOver) return rowActions
    return {
      registered: rowActions.registered.filter(({ action }) => action === 'remove'),
      playing: [],
      eliminated: [],
    }
  }, [settings, sales, isOver])

  const act = useCallback<ActOnEntry>(
    async (shown, action) => {
      const { tournament, entries, settings } = current.current
      // A long list may still show him as he was, and be pressed twice.
      if (entries.find(({ id }) => id === shown.id)?.status !== shown.status) return
      const entry = findMeant(entries, read(shown)) ?? shown
      /** Of two namesakes a question has to say which of them it means. */
      const nameOf = nameEntries(entries, tournament.players_per_table)
      switch (action) {
        case 'confirm':
          return actions.confirm([entry])
        case 'seatLater':
          return actions.seatLater(entry)
        case 'restore':
          return actions.returnPlayerToSeat(entry)
        case 'move':
          return setMovingId(entry.id)
        case 'eliminate': {
          const others = entries.filter((one) => one.id !== entry.id)
          const place = await eliminate(entry)
          const remaining = others.filter(isInPlay).length
          return place && current.current.parts.onEliminated?.(entry, place, remaining)
        }
        case 'remove': {
          const { removalTitle, removalText } = settings
          const name = nameOf(entry)
          const question = {
            title: removalTitle?.(name) ?? 'Удалить регистрацию?',
            text: removalText(name, isInPlay(entry)),
            action: 'Удалить',
            danger: true,
          }
          return (await confirm(question)) && actions.removeRegistrations([entry])
        }
        case 'cancelAddons': {
          const sets = addonCount(entry)
          const chips = formatNumber(sum(termsOf(entry, 'additional_chips', sets, addonChips(tournament))))
          const question = {
            title: `Отменить аддон для ${nameOf(entry)}?`,
            text: `${sets === 1 ? 'Будет снят' : 'Будет снято'} ${counted(sets, ['доп. набор', 'доп. набора', 'доп. наборов'])} и списано ${chips} фишек. После этого можно будет выбрать другое действие.`,
            action: 'Отменить аддон',
            refusal: 'Нет',
            danger: true,
          }
          return (await confirm(question)) && change(entry, action)
        }
        default:
          return change(entry, action)
      }
    },
    [actions, eliminate, change, read],
  )

  // Names are typed beside the tables, in a panel of their own.
  const draftsName = parts.tables ? undefined : `drafts ${tournament.id}`
  const left = useLeft<{ texts: [string, string][]; openNames: OpenName[] }>(draftsName)
  const [drafts] = useState(() => new Map(left?.texts))
  const [openNames, setOpenNames] = useState(left?.openNames ?? [])
  const [underway] = useState(() => new Set<OpenName>())
  useLeaving(draftsName, () =>
    drafts.size || openNames.length || underway.size
      ? { texts: [...drafts], openNames: [...openNames, ...underway] }
      : undefined,
  )
  const hasRoom = !isOver && freePlaces(tournament, entries.length) > 0
  const dialogs = (
    <>
      {dialog}
      {parts.tables && (
        <MoveDialog
          entry={entries.find((entry) => entry.id === movingId && entry.status !== 'eliminated')}
          tables={parts.tables}
          onMove={actions.movePlayer}
          onClose={() => setMovingId(null)}
        />
      )}
    </>
  )
  return {
    tournament,
    entries,
    settings,
    lists,
    paidPlaces,
    isOver,
    takesLatecomers,
    hasRoom,
    /** Why nobody else can be entered, though it isn't over. */
    full:
      hasRoom || isOver
        ? undefined
        : `Мероприятие заполнено. Максимальное количество участников: ${tournament.max_players}`,
    rowActions,
    boughtLabel:
      allowsReentry(tournament.tournament_format) ||
      entries.some((entry) => reentryCount(entry) + addonCount(entry))
        ? settings.boughtLabel
        : undefined,
    /** What was typed into dialogs that are closed, by field. */
    drafts,
    /** Entered by name, and not in yet. */
    openNames,
    setOpenNames,
    /** Entered by name, and not answered yet: a page that is loaded anew asks about them. */
    underway,
    actions,
    act,
    confirmRequests,
    dialog: dialogs,
  }
}

export type EntryPanel = ReturnType<typeof useEntryPanel>
