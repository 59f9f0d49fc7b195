/*
 * Lets an admin choose one of the tournaments in play and shows the tools for it. The list of
 * tournaments is loaded first, then the picked one by its own query, so it can still be shown
 * after it has left the list. The pick is kept by useOpenTools, the same hook that holds the open
 * tool. If there is no usable pick, an effect sets the first tournament of the list.
 */
import { Badge, Stack } from '@mantine/core'
import { Tv } from 'lucide-react'
import { useEffect } from 'react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { isOpen } from '../../tournaments/online-entry.ts'
import { useOnlineTournament } from '../../tournaments/queries.ts'
import { type TournamentInPlay, useTournamentsInPlay } from './queries.ts'
import { TournamentTools } from './TournamentTools.tsx'
import { useOpenTools } from './use-open-tools.ts'

/** Tools for a tournament that is being played. */
export default function TournamentToolsTab() {
  // PickedTournament is rendered with the loaded list, so its effect has the list at hand when it
  // chooses.
  const list = useTournamentsInPlay()
  return (
    <QueryState query={list} waiting={<WaitingState />}>
      {(tournaments) => <PickedTournament tournaments={tournaments} />}
    </QueryState>
  )
}

/** What was picked stays, also when others begin or when it is over. */
function PickedTournament({ tournaments }: { tournaments: readonly TournamentInPlay[] }) {
  // No pick becomes an empty string, which counts as gone below.
  const [{ tournament: picked = '' }, change] = useOpenTools()
  const tournament = useOnlineTournament(picked)
  const { data } = tournament
  // True without a pick, when the query answers null, or when isOpen holds for the status. While
  // data is still undefined the pick is not gone: it is kept, and the QueryState below does the
  // waiting.
  const isGone = !picked || data === null || (data && isOpen(data.status))
  const newest = tournaments[0]?.id
  // Runs after each render, and the condition keeps it quiet: once the pick is usable, nothing
  // more is written.
  useEffect(() => {
    if (isGone && newest) change({ tournament: newest })
  })

  // With a tournament at hand this wait lasts until the effect has set it; with none there is
  // nothing to pick.
  if (isGone)
    return newest ? (
      <WaitingState />
    ) : (
      <EmptyState
        icon={Tv}
        title="Нет активных турниров"
        text="Запустите турнир для доступа к инструментам"
      />
    )
  // The choices go when no tournament is in play, yet the picked one stays below them. Its id is
  // the key of TournamentTools, so another pick starts with fresh state, including a new chat.
  return (
    <Stack gap="lg">
      {tournaments.length > 0 && (
        <>
          <SectionHeading title="Выберите турнир" level={2} />
          <Choices
            label="Турнир"
            value={picked}
            onChange={(id) => change({ tournament: id })}
            options={tournaments.map(({ id, name, status, entry_count }) => ({
              value: id,
              label: (
                <>
                  {name} <Badge>{counted(entry_count, PLAYERS)}</Badge>
                  {status === 'hand_for_hand' && (
                    <Badge variant="filled" color="warning">
                      H-f-H
                    </Badge>
                  )}
                </>
              ),
            }))}
          />
        </>
      )}
      <QueryState query={tournament} waiting={<WaitingState />}>
        {(found) => found && <TournamentTools key={found.id} tournament={found} />}
      </QueryState>
    </Stack>
  )
}
