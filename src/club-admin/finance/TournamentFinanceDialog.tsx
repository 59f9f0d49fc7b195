/*
 * Shows the money of one tournament in a dialog: a row of figures, then three tabs. The outer
 * component asks for the entries while the dialog is open and keeps the chosen tab; once the
 * entries are there, the inner one works out the statistics, the event list and the points pool
 * from that same list. Figures and tabs therefore agree with one another, as nothing here is
 * fetched a second time.
 */
import { Badge, Stack } from '@mantine/core'
import { useState } from 'react'
import { calculateRpsPool, formatRps } from '@/tournament/record/money.ts'
import { usePointsPerRouble } from '@/tournament/record/points-rate.ts'
import { TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { useEntries } from '@/tournament/seating/queries.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { formatDate, formatRubles, formatTime } from '@/ui/text/format.ts'
import type { ClubTournament } from '../queries.ts'
import { FinanceActivity } from './FinanceActivity.tsx'
import { FinanceOverview } from './FinanceOverview.tsx'
import { PlayerSpends } from './PlayerSpends.tsx'
import { describeFinance, type FinanceRegistration, listActivity, listSpends } from './tournament-finance.ts'

/**
 * Keyed by the stored format. A format without an entry here is shown in the badge as stored, and
 * one that is null gets no badge.
 */
const FORMAT_NAMES: Record<string, string> = {
  freezeout: 'Freezeout',
  'reentry-additional': 'Reentry + Addon',
  knockout: 'Knockout',
}

interface TournamentFinanceDialogProps {
  /**
   * While undefined the dialog renders nothing, whatever `open` says.
   */
  tournament: ClubTournament | undefined
  open: boolean
  onClose: () => void
}

/** The money of one tournament: by kind, by player, and as it came in. */
export function TournamentFinanceDialog(props: TournamentFinanceDialogProps) {
  const { tournament, open, onClose } = props
  // A closed dialog passes no id, so entries are asked for by id only once it is open. This hook
  // and the state below must stay above the early return, since React needs the same hooks in the
  // same order on each render.
  const registrations = useEntries(open ? tournament?.id : undefined)
  // The part that was looked at stays open for the next tournament.
  const [part, setPart] = useState('overview')
  if (!tournament) return null
  const { name, tournament_format, status } = tournament
  // A tournament without a start is dated by when it was made.
  const date = tournament.start_time ?? tournament.created_at
  return (
    <EditorDialog
      opened={open}
      onClose={onClose}
      size="56rem"
      title={name}
      text={
        <>
          {formatDate(date)}, {formatTime(date)}{' '}
          {tournament_format && (
            <Badge variant="default">{FORMAT_NAMES[tournament_format] ?? tournament_format}</Badge>
          )}{' '}
          <TournamentStatusBadge status={status}>{TOURNAMENT_STATUS_LABELS[status]}</TournamentStatusBadge>
        </>
      }
    >
      <QueryState query={registrations} isEmpty={() => false}>
        {(entries) => <Finance tournament={tournament} entries={entries} part={part} onPart={setPart} />}
      </QueryState>
    </EditorDialog>
  )
}

interface FinanceProps {
  tournament: ClubTournament
  entries: readonly FinanceRegistration[]
  /**
   * The id of a tab: `overview`, `players` or `activity`. It is held by the parent, so it outlives
   * this component being unmounted.
   */
  part: string
  onPart: (part: string) => void
}

function Finance({ tournament, entries, part, onPart }: FinanceProps) {
  const coefficient = usePointsPerRouble(tournament)
  const stats = describeFinance(tournament, entries)
  const events = listActivity(tournament, entries)
  const { revenue } = stats
  const pool = calculateRpsPool(tournament, entries, coefficient)
  // Without entries both labels go without a number, the one for activity too; with 12 entries the
  // players' tab reads «Игроки (12)».
  const numbered = (label: string, count: number) => (entries.length ? `${label} (${count})` : label)
  const tabs = [
    {
      id: 'overview',
      label: 'Обзор',
      content: <FinanceOverview stats={stats} pool={pool} coefficient={coefficient} />,
    },
    {
      id: 'players',
      label: numbered('Игроки', entries.length),
      content: <PlayerSpends spends={listSpends(tournament, entries)} />,
    },
    {
      id: 'activity',
      label: numbered('Активность', events.length),
      content: <FinanceActivity events={events} total={stats.totalEvents} />,
    },
  ]
  // Entries by ticket are taken out of the buy-in count, because they brought no money: 10 players
  // with 2 tickets give «8x» there and «2x» in a figure of their own, which is left out when there
  // are no tickets.
  return (
    <Stack p="lg" pt="xs">
      <Figures
        items={[
          ['Buy-ins', formatRubles(revenue.entries), `${stats.totalPlayers - stats.tickets}x`],
          ...(stats.tickets ? [['По билетам', `${stats.tickets}x`, 'без денег'] as const] : []),
          ['Re-entry', formatRubles(revenue.reentries), `${stats.totalReentries}x`],
          ['Add-ons', formatRubles(revenue.addons), `${stats.totalAddons}x`],
          ['RPS Пул', formatRps(pool)],
        ]}
      />
      <PanelTabs tabs={tabs} label="Деньги турнира" value={part} onChange={onPart} />
    </Stack>
  )
}
