/*
 * Draws a card of entries that ask for a re-entry or an add-on, grouped by table, with buttons to
 * grant or refuse each request. RequestList decides which rows and group buttons there are; each
 * RequestRow decides which answers its entry gets and how many chips they bring. Both pass their
 * items through useLingering, so something just answered can still be seen for a while, marked or
 * disabled. One answer goes out through act, and answers to a whole group through confirmRequests.
 */
import { Button, Stack } from '@mantine/core'
import { Check, X } from 'lucide-react'
import { useMemo } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { Card } from '@/ui/Card.tsx'
import { formatNumber } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { addonChips, reentryChips } from '../record/fields.ts'
import type { Act } from './EntryRow.tsx'
import { type EntryOperation, requestedSets } from './entries.ts'
import { groupByTable } from './entry-lists.ts'
import type { Registration } from './queries.ts'
import { describeSeat } from './seats.ts'
import { useLingering } from './use-lingering.ts'

interface RequestListProps {
  title?: string
  /** Entries that ask for something, in play or not. */
  requests: Registration[]
  /**
   * Put together from what the two chip functions read, so any object with those fields and
   * players_per_table will do, not only a full tournament row.
   */
  tournament: Parameters<typeof reentryChips>[0] &
    Parameters<typeof addonChips>[0] & { players_per_table: number | null }
  /** Chips of a granted request where the tournament doesn't say. */
  chipsWhenUnset?: number
  /** Who asks for a re-entry and an add-on gets one answer to both. */
  answersBothAtOnce?: boolean
  act: Act
  confirmRequests: (requests: Registration[]) => unknown
}

/**
 * One pair of buttons. The id is the React key and also picks the number of chips; confirm and
 * reject name the operations that are passed to act.
 */
interface Answer {
  id: 'reentry' | 'addon' | 'both'
  label: string
  confirm: EntryOperation
  reject: EntryOperation
}

/**
 * Constant objects, so the same answer is the same object on each render and for each entry.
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
}

/**
 * Who asks for both gets two answers, the re-entry first, or the single joint one if
 * answersBothAtOnce is set. With only one request the setting makes no difference, and with none
 * the list is empty.
 */
function listAnswers({ pending_reentry, pending_addon }: Registration, answersBothAtOnce = false): Answer[] {
  if (answersBothAtOnce && pending_reentry && pending_addon) return [ANSWERS.both]
  return [...(pending_reentry ? [ANSWERS.reentry] : []), ...(pending_addon ? [ANSWERS.addon] : [])]
}

/** What players ask for from their phones, table by table, to be granted or refused. */
export function RequestList({
  title = 'Запросы на подтверждение',
  requests,
  tournament,
  chipsWhenUnset,
  answersBothAtOnce,
  act,
  confirmRequests,
}: RequestListProps) {
  // Rows are drawn from shown, which can still hold answered requests; the count in the title and
  // the button for all use requests, which holds the open ones. The card therefore goes only when
  // the last lingering row has gone.
  const [shown, left] = useLingering(requests)
  if (!shown.length) return null
  const playersPerTable = tournament.players_per_table ?? undefined
  const tables = groupByTable(shown, playersPerTable)
  // Table headings are worth their space only if some table has two requests. One request each
  // from tables 1, 2 and 3 gives a plain list; two from table 1 and one from table 2 give both
  // headings, with the group button at table 1 alone.
  const hasNeighbours = tables.some(({ entries }) => entries.length > 1)
  return (
    <Card
      tone="warning"
      title={`${title} (${requests.length})`}
      actions={
        requests.length > 1 && (
          <Button color="warning" onClick={() => confirmRequests(requests)}>
            Подтвердить все
          </Button>
        )
      }
    >
      {tables.map(({ table, entries }) => (
        <Stack key={table ?? 'none'} gap="xs">
          {tables.length > 1 && hasNeighbours && (
            <SectionHeading level={4} title={table ? `Стол ${table}` : 'Без места'}>
              {entries.length > 1 && (
                <Button variant="subtle" color="warning" onClick={() => confirmRequests(entries)}>
                  Все за стол
                </Button>
              )}
            </SectionHeading>
          )}
          <RowList rows={entries}>
            {(entry) => (
              <RequestRow
                key={entry.id}
                entry={entry}
                tournament={tournament}
                chipsWhenUnset={chipsWhenUnset}
                answersBothAtOnce={answersBothAtOnce}
                hasLeft={left.has(entry.id)}
                act={act}
              />
            )}
          </RowList>
        </Stack>
      ))}
    </Card>
  )
}

interface RequestRowProps
  extends Pick<RequestListProps, 'tournament' | 'chipsWhenUnset' | 'answersBothAtOnce' | 'act'> {
  entry: Registration
  hasLeft: boolean
}

/**
 * The status is looked at first, so somebody eliminated is shown without seat or chips. The others
 * get their seat, or a note that there is none, and their present chips.
 */
function describeAsker({ status, seat_number, chips }: Registration, playersPerTable: number | null) {
  if (status === 'eliminated') return 'Выбыл'
  const seat = seat_number ? describeSeat(seat_number, playersPerTable ?? undefined) : 'Место не назначено'
  return `${seat} • ${formatNumber(chips)}`
}

/**
 * Draws one asker with a pair of buttons for each answer. An answered pair stays in place but
 * disabled while it lingers, so the same request can't be sent twice from it.
 */
function RequestRow(props: RequestRowProps) {
  const { entry, tournament, chipsWhenUnset = 0, answersBothAtOnce, hasLeft, act } = props
  const sets = requestedSets(entry)
  // Remembered so that useLingering gets the same array until the entry or the setting changes;
  // listAnswers builds a new one at each call.
  const asked = useMemo(() => listAnswers(entry, answersBothAtOnce), [entry, answersBothAtOnce])
  const [shown, answered] = useLingering(asked)
  // With ||, an amount of 0 falls back to chipsWhenUnset just as a missing one does.
  const reentry = reentryChips(tournament) || chipsWhenUnset
  // The add-on counts once for each set asked for. With 5,000 chips to a set and two sets it is
  // 10,000; with a re-entry of 20,000 the joint answer shows 30,000.
  const addon = (addonChips(tournament) || chipsWhenUnset) * sets
  const chips = { reentry, addon, both: reentry + addon }
  return (
    <Row
      hasLeft={hasLeft}
      leading={<PlayerAvatar player={entry.player} />}
      title={entry.player?.name}
      caption={describeAsker(entry, tournament.players_per_table)}
      hasLongActions
      actions={shown.map(({ id, label, confirm, reject }) => (
        <Button.Group key={id}>
          <Button
            fullWidth
            color="live"
            leftSection={<Check size={18} aria-hidden />}
            disabled={answered.has(id)}
            onClick={() => act(entry, confirm)}
          >
            {label} {id === 'addon' && sets > 1 && 'x2 '}+{formatNumber(chips[id])}
          </Button>
          <Button
            variant="default"
            px="md"
            disabled={answered.has(id)}
            aria-label={`Отклонить ${label}`}
            onClick={() => act(entry, reject)}
          >
            <X size={18} aria-hidden />
          </Button>
        </Button.Group>
      ))}
    />
  )
}
