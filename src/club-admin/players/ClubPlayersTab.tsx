/*
 * Shows a club's players under two tabs, the whole roster and the people of one chosen tournament.
 * Which tournament is chosen lives in the panel's `openTab.details`, while the tab in front is
 * local state, so picking from the list changes both. The members are queried here once and handed
 * down to the roster, which lets the heading and the tab's label count the same list.
 */
import { Select, Stack } from '@mantine/core'
import { Suspense, useState } from 'react'
import { clubMembersQuery } from '@/club/members.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { useTournament } from '@/tournament/record/queries.ts'
import { TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import type { ClubPanel } from '../panel.ts'
import { ClubRoster } from './ClubRoster.tsx'
import { useCurrentTournaments } from './queries.ts'

/**
 * The module exports the component by name, while a lazily loaded part is expected as a default
 * export, hence the wrapping.
 */
const ClubTournamentPlayers = lazyPart(async () => {
  const { ClubTournamentPlayers } = await import('@/tournament/seating/panels/ClubTournamentPlayers.tsx')
  return { default: ClubTournamentPlayers }
})

/** Who belongs to the club, and who plays in one of its present tournaments. */
export default function ClubPlayersTab({ club, openTab }: ClubPanel) {
  const tournamentId = openTab.details.tournament
  const members = useLiveQuery(clubMembersQuery(club.id))
  const { data: tournaments = [] } = useCurrentTournaments(club.id)
  // Begins with the tournament, so that a link carrying one shows it at once; without one the
  // value below falls back to the club whatever is stored here.
  const [tab, setTab] = useState('tournament')
  // Called even while no tournament is chosen, since hooks can't be skipped between renders.
  const tournament = useTournament(tournamentId)

  const choose = (id: string | null) => {
    // The id may be null by the type of the list's handler, and then the details stay as they are.
    if (id) openTab.open('players', { tournament: id })
    setTab('tournament')
  }
  // Undefined until the members have arrived, which is told apart from 0: an empty club gets its
  // zero, a loading one no number.
  const count = members.data?.length
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Управление игроками"
        caption={
          count !== undefined && `${counted(count, PLAYERS)} • ${counted(tournaments.length, TOURNAMENTS)}`
        }
      >
        {tournaments.length > 0 && (
          <Select
            aria-label="Турнир"
            placeholder="Выбрать турнир…"
            w="18rem"
            allowDeselect={false}
            data={tournaments.map(({ id, name, status }) => ({
              value: id,
              label: `${name} · ${TOURNAMENT_STATUS_LABELS[status]}`,
            }))}
            value={tournamentId ?? null}
            onChange={choose}
          />
        )}
      </SectionHeading>
      <PanelTabs
        label="Игроки клуба и турнира"
        value={tournamentId ? tab : 'club'}
        onChange={setTab}
        tabs={[
          {
            id: 'club',
            label: count === undefined ? 'Клуб' : `Клуб (${formatNumber(count)})`,
            keepsInput: true,
            content: <ClubRoster members={members} />,
          },
          {
            id: 'tournament',
            label: tournament.data?.name ?? 'Турнир',
            isOff: !tournamentId,
            content: (
              <Suspense fallback={<WaitingState />}>
                <QueryState query={tournament}>
                  {(record) => record && <ClubTournamentPlayers tournament={record} />}
                </QueryState>
              </Suspense>
            ),
          },
        ]}
      />
    </Stack>
  )
}
