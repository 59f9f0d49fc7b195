import { Select, Stack } from '@mantine/core'
import { useSessionStorage } from '@mantine/hooks'
import { type ComponentType, Suspense, useEffect, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { findChoice, keepChoice } from '@/core/device/window-choice.ts'
import { comparePlay, isPlayed } from '@/tournament/record/play-order.ts'
import { type Tournament, useTournament } from '@/tournament/record/queries.ts'
import { isFinished } from '@/tournament/record/statuses.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { SectionHeading, type SectionHeadingProps } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDate } from '@/ui/text/format.ts'
import { offerToCommand } from './commanded.ts'
import type { ClubPanel } from './panel.ts'
import { type ClubTournament, useClubTournamentList } from './queries.ts'

interface Heading extends Pick<SectionHeadingProps, 'title' | 'caption'> {
  /** It looks back: without a choice it is about the latest tournament that has ended, not about the newest. */
  looksBack?: boolean
}

export interface ClubTournamentPanel extends ClubPanel {
  /** The whole record of the chosen tournament; without a choice, of the one being played, or else the newest or the latest to end. */
  selectedTournament: Tournament | undefined
}

interface TournamentsProps {
  panel: ClubPanel
  heading: Heading
  Screen: ComponentType<ClubTournamentPanel>
  /** For what commands tournaments: the one that it has begun to show is being played. */
  onPlayed?: (id: string) => void
  chosenId: string
  onChoose: (id: string) => void
}

/** For tabs that are about one of the tournaments. They offer a choice, and share it. */
export const withChosenTournament = (Screen: ComponentType<ClubTournamentPanel>, heading: Heading) =>
  function ChosenTournamentTab(panel: ClubPanel) {
    const [chosenId, choose] = useSessionStorage({
      key: `clubTournament_${panel.clubId}`,
      defaultValue: '',
      getInitialValueInEffect: false,
    })
    return (
      <Tournaments panel={panel} Screen={Screen} heading={heading} chosenId={chosenId} onChoose={choose} />
    )
  }

/**
 * For a tab that commands a tournament: the one being played, or else the next one. While others begin, it keeps to that one, or
 * to the one that was chosen.
 */
export const withCommandedTournament = (Screen: ComponentType<ClubTournamentPanel>, heading: Heading) =>
  function CommandedTournamentTab(panel: ClubPanel) {
    const key = `commandedTournament_${panel.clubId}`
    const [chosenId, setChosenId] = useState(() => findChoice(key) ?? '')
    function keepTo(id: string) {
      keepChoice(key, id)
      setChosenId(id)
    }
    const shared = { panel, heading, Screen, chosenId }
    return <Tournaments {...shared} onChoose={setChosenId} onPlayed={keepTo} />
  }

function Tournaments({ panel, heading, Screen, chosenId, onChoose, onPlayed }: TournamentsProps) {
  const { looksBack, ...shownHeading } = heading
  const list = useClubTournamentList(panel.clubId)
  const ended = looksBack ? list.data?.filter(({ status }) => isFinished(status)).sort(comparePlay) : []
  const commanded = onPlayed ? offerToCommand(list.data ?? [], chosenId, backendNow()) : []
  const offered = commanded.length ? commanded : list.data
  const selected =
    offered?.find(({ id }) => id === chosenId) ?? offered?.find(isPlayed) ?? ended?.[0] ?? offered?.[0]
  const playedId = selected && isPlayed(selected) ? selected.id : ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: it keeps to what it has begun to command
  useEffect(() => {
    if (playedId) onPlayed?.(playedId)
  }, [playedId])
  const record = useTournament(selected?.id)
  // The last tournament stays while another is read, so that the tab keeps its state; but it gets no commands meant for the other.
  const [shown, setShown] = useState<Tournament>()
  if (record.data && record.data !== shown) setShown(record.data)
  return (
    <Stack gap="lg">
      <SectionHeading level={1} {...shownHeading}>
        {offered && offered.length > 1 && (
          <TournamentChoice tournaments={offered} selected={selected} onChoose={onChoose} />
        )}
      </SectionHeading>
      <QueryState query={list}>
        {() => {
          const show = (selectedTournament?: Tournament) => (
            <Suspense fallback={<WaitingState />}>
              <Screen {...panel} selectedTournament={selectedTournament} />
            </Suspense>
          )
          return shown || !selected ? (
            show(onPlayed && shown?.id !== selected?.id ? undefined : shown)
          ) : (
            <QueryState query={record}>{(read) => show(read ?? undefined)}</QueryState>
          )
        }}
      </QueryState>
    </Stack>
  )
}

interface TournamentChoiceProps {
  tournaments: ClubTournament[]
  selected: ClubTournament | undefined
  onChoose: (id: string) => void
}

const TournamentChoice = ({ tournaments, selected, onChoose }: TournamentChoiceProps) => (
  <Select
    aria-label="Турнир"
    w="24rem"
    maw="calc(100vw - 2 * var(--spacing-md))"
    searchable
    allowDeselect={false}
    limit={50}
    nothingFoundMessage="Ничего не найдено"
    data={tournaments.toSorted(comparePlay).map(({ id, name, start_time }) => ({
      value: id,
      label: `${name} · ${formatDate(start_time)}`,
    }))}
    value={selected?.id ?? null}
    onChange={(id) => id && onChoose(id)}
  />
)
