/*
 * Draws a button with the number of open requests and, behind it, a side sheet where they are
 * answered: re-entries, add-ons and seats for late registrations. Requests holds the opening and
 * closing, RequestList groups the rows by table and confirms many at once, and RequestRow answers
 * for one entry. Lists, settings and actions all come from the one panel object. Answered rows
 * linger for a while, and the sheet closes when none are left to show.
 */
import { Button, Stack } from '@mantine/core'
import { BellRing, Check, X } from 'lucide-react'
import { useEffect, useId, useMemo } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { SideSheet } from '@/ui/dialogs/SideSheet.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { useLingering } from '@/ui/lists/use-lingering.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { addonChips, reentryChips } from '../record/fields.ts'
import { asksForSeat, needsReentry, OPEN_REQUESTS, requestedSets, WITH_TICKET } from './entries/entries.ts'
import { groupByTable } from './entries/entry-lists.ts'
import type { EntryAction } from './entries/row-actions.ts'
import type { Entry } from './queries.ts'
import { describeSeat } from './seats/seats.ts'
import type { EntryPanel } from './use-entry-panel.tsx'

/**
 * One pair of buttons in a row. The id also picks the number of chips shown, while confirm and
 * reject are the actions passed to act.
 */
interface Answer {
  id: 'reentry' | 'addon' | 'both' | 'seat'
  label: string
  confirm: EntryAction
  reject: EntryAction
  /** In place of a cross. */
  rejectLabel?: string
}

/**
 * The seat answer differs from the others: its second button puts the seating off with seatLater
 * and says so in words, where the others show a cross for a refusal.
 */
const ANSWERS: Record<Answer['id'], Answer> = {
  reentry: {
    id: 'reentry',
    label: 'RE-ENTRY',
    confirm: 'confirmReentryRequest',
    reject: 'rejectReentryRequest',
  },
  addon: {
    id: 'addon',
    label: 'ДОП. НАБОР',
    confirm: 'confirmAddonRequest',
    reject: 'rejectAddonRequest',
  },
  both: { id: 'both', label: 'RE + ДОП.', confirm: 'confirmRequests', reject: 'rejectRequests' },
  seat: { id: 'seat', label: 'Посадить', confirm: 'confirm', reject: 'seatLater', rejectLabel: 'Позже' },
}

/**
 * Picks the answers in order of precedence. A late entry gets the seat answer alone, even if a
 * re-entry or an add-on is pending as well. Otherwise two pending requests become one joint answer
 * when the setting allows it, or else two separate ones with the re-entry first.
 */
function listAnswers(
  { pending_reentry, pending_addon }: Entry,
  isLate: boolean,
  answersBothAtOnce = false,
): Answer[] {
  if (isLate) return [ANSWERS.seat]
  if (answersBothAtOnce && pending_reentry && pending_addon) return [ANSWERS.both]
  return [...(pending_reentry ? [ANSWERS.reentry] : []), ...(pending_addon ? [ANSWERS.addon] : [])]
}

/**
 * What players ask for from their phones. It opens over the page, and its button keeps its place: a request that
 * comes in must not push the list away from under a finger.
 */
export function Requests({ panel }: { panel: EntryPanel }) {
  const isPhone = useScreen('phone')
  const { requesting } = panel.lists
  const { value: isOpen, open, close } = useInAddress(OPEN_REQUESTS)
  // Holds the rows to draw, the ids of those already answered, and a ref for the element around
  // the list. When the last request is answered, requesting is empty at once, but shown keeps its
  // row a little longer; only when shown is empty too does isAnswered become true and the sheet
  // close.
  const [shown, left, list] = useLingering(requesting)
  // The next request opens nothing by itself.
  const isAnswered = Boolean(isOpen) && !shown.length
  // biome-ignore lint/correctness/useExhaustiveDependencies: closes once, when the last one is answered
  useEffect(() => {
    // Clears the open state itself. The sheet is already hidden by isAnswered, but without this
    // call it would open again by itself as soon as another request came in.
    if (isAnswered) close()
  }, [isAnswered])
  const { requestsTitle = '⚠️ Запросы на подтверждение' } = panel.settings
  const title = `${requestsTitle} (${requesting.length})`
  return (
    <>
      <Button
        style={{ visibility: requesting.length ? undefined : 'hidden' }}
        disabled={!requesting.length}
        color="warning"
        px={isPhone ? 'sm' : undefined}
        leftSection={<BellRing size={18} aria-hidden />}
        aria-label={`Запросы: ${requesting.length}`}
        onClick={() => open('all')}
      >
        {!isPhone && 'Запросы: '}
        {requesting.length}
      </Button>
      <SideSheet opened={Boolean(isOpen) && !isAnswered} onClose={close} title={title} size="md">
        <div ref={list}>
          <RequestList panel={panel} shown={shown} left={left} />
        </div>
      </SideSheet>
    </>
  )
}

interface RequestListProps {
  panel: EntryPanel
  shown: Entry[]
  /** Those that have just been answered. */
  left: ReadonlySet<string>
}

/** Table by table, to be granted or refused. */
function RequestList({ panel, shown, left }: RequestListProps) {
  const { tournament, lists } = panel
  // Splits a group, because seats and chips are granted by different calls. Take a late entry, one
  // who asks for an add-on but needs a re-entry first, and one who asks for a re-entry: the first
  // goes to confirm, the third to confirmRequests, and the second is left out and stays open.
  const confirmAll = (entries: Entry[]) => {
    const late = entries.filter((entry) => asksForSeat(entry, tournament))
    // An add-on alone can't be granted to somebody who still needs a re-entry. If his re-entry is
    // pending too, he stays in, since both are then part of the same request.
    const others = entries.filter(
      (entry) => !late.includes(entry) && (entry.pending_reentry || !needsReentry(entry)),
    )
    // Each call is made only if it has somebody to work on, and the second doesn't wait for the
    // first to end.
    if (late.length) panel.actions.confirm(late)
    if (others.length) panel.confirmRequests(others)
  }
  const tables = groupByTable(shown, tournament.players_per_table ?? undefined)
  return (
    <Stack gap="md">
      {lists.requesting.length > 1 && (
        <Button fullWidth color="warning" onClick={() => confirmAll(lists.requesting)}>
          Подтвердить все
        </Button>
      )}
      {tables.map(({ table, entries }) => (
        <Stack key={table ?? 'none'} gap="xs">
          <SectionHeading level={4} title={`${table ? `Стол ${table}` : 'Без места'} (${entries.length})`}>
            {entries.length > 1 && (
              <Button variant="subtle" color="warning" onClick={() => confirmAll(entries)}>
                Все за стол
              </Button>
            )}
          </SectionHeading>
          <RowList rows={entries}>
            {(entry) => (
              <RequestRow key={entry.id} panel={panel} entry={entry} hasLeft={left.has(entry.id)} />
            )}
          </RowList>
        </Stack>
      ))}
    </Stack>
  )
}

/**
 * The order of the checks matters: the eliminated and the registered are described by their
 * status, and only the rest by a seat. An eliminated player with a pending add-on gets a note that
 * the re-entry comes first, which matches the disabled button in his row.
 */
function describeAsker(entry: Entry, playersPerTable: number | null) {
  const { status, seat_number, chips, pending_addon, ticket_id } = entry
  if (status === 'eliminated') return pending_addon ? 'Выбыл • сначала re-entry' : 'Выбыл'
  if (status === 'registered')
    return `Поздняя регистрация • ${formatNumber(chips)} фишек${ticket_id ? ` • ${WITH_TICKET}` : ''}`
  const seat = seat_number ? describeSeat(seat_number, playersPerTable ?? undefined) : 'Место не назначено'
  return `${seat} • ${formatNumber(chips)} фишек`
}

interface RequestRowProps {
  panel: EntryPanel
  entry: Entry
  hasLeft: boolean
}

/**
 * Draws one asker with his answers. Both lingering and disabling work by answer, so with two
 * requests one can be answered while the other stays open.
 */
function RequestRow({ panel, entry, hasLeft }: RequestRowProps) {
  const { tournament, settings, act } = panel
  const { grantedWhenUnset = 0, answersBothAtOnce } = settings
  const sets = requestedSets(entry)
  const isLate = asksForSeat(entry, tournament)
  // Remembered so that useLingering sees a new array only when the entry, its lateness or the
  // setting changes.
  const asked = useMemo(
    () => listAnswers(entry, isLate, answersBothAtOnce),
    [entry, isLate, answersBothAtOnce],
  )
  const [shown, answered] = useLingering(asked)
  // An amount of 0 counts as unset here, and grantedWhenUnset is itself 0 when the panel doesn't
  // give one; the button then shows no amount.
  const reentry = reentryChips(tournament) || grantedWhenUnset
  // Multiplied by the sets asked for: two sets of 5,000 make 10,000, and the button adds "x2" to
  // its label.
  const addon = (addonChips(tournament) || grantedWhenUnset) * sets
  // A seat brings no chips, so its 0 keeps the amount off that button; the key is there because
  // chips is looked up by each answer's id.
  const chips = { reentry, addon, both: reentry + addon, seat: 0 }
  // The same button labels repeat from row to row, so each button points to the player's name, and
  // a screen reader can tell whose request it answers.
  const nameId = useId()
  // Granting an add-on is disabled while the entry needs a re-entry, but refusing it stays
  // possible. The seat button is labelled as a plain confirmation unless the panel takes
  // latecomers; the action behind it is the same in both cases.
  return (
    <Row
      hasLeft={hasLeft}
      leading={<PlayerAvatar player={entry.player} drawn />}
      titleId={nameId}
      title={entry.player?.name}
      caption={describeAsker(entry, tournament.players_per_table)}
      hasLongActions
      actions={shown.map(({ id, label, confirm, reject, rejectLabel }) => (
        <Button.Group key={id}>
          <Button
            fullWidth
            color="live"
            leftSection={<Check size={18} aria-hidden />}
            aria-describedby={nameId}
            disabled={answered.has(id) || (id === 'addon' && needsReentry(entry))}
            onClick={() => act(entry, confirm)}
          >
            {id === 'seat' && !panel.takesLatecomers ? 'Подтвердить' : label}{' '}
            {id === 'addon' && sets > 1 && 'x2 '}
            {chips[id] > 0 && `+${formatNumber(chips[id])}`}
          </Button>
          <Button
            variant="default"
            flex="none"
            px="md"
            disabled={answered.has(id)}
            aria-label={rejectLabel ?? `Отклонить ${label}`}
            aria-describedby={nameId}
            onClick={() => act(entry, reject)}
          >
            {rejectLabel ?? <X size={18} aria-hidden />}
          </Button>
        </Button.Group>
      ))}
    />
  )
}
