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
import { findCommanded } from './commanded.ts'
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

/** For tabs that are about one of the tournaments. They offer a choice, and share it. */
export const withChosenTournament = (
  Screen: ComponentType<ClubTournamentPanel>,
  { looksBack, ...heading }: Heading,
) =>
  function ChosenTournamentTab(panel: ClubPanel) {
    const [chosenId, choose] = useSessionStorage({
      key: `clubTournament_${panel.clubId}`,
      defaultValue: '',
      getInitialValueInEffect: false,
    })
    const list = useClubTournamentList(panel.clubId)
    const ended = looksBack ? list.data?.filter(({ status }) => isFinished(status)).sort(comparePlay) : []
    const selected =
      list.data?.find(({ id }) => id === chosenId) ??
      list.data?.find(isPlayed) ??
      ended?.[0] ??
      list.data?.[0]
    const shared = { panel, heading, Screen, list, selected }
    return <Tournaments {...shared} offered={list.data} onChoose={choose} />
  }

/** For tabs that command a tournament: the one being played, or else the next one. They keep to it until another is chosen. */
export const withCommandedTournament = (Screen: ComponentType<ClubTournamentPanel>, heading: Heading) =>
  function CommandedTournamentTab(panel: ClubPanel) {
    const key = `commandedTournament_${panel.clubId}`
    const [lastId] = useState(() => findChoice(key))
    const [chosenId, choose] = useState('')
    const list = useClubTournamentList(panel.clubId)
    const { commanded, offered } = findCommanded(list.data ?? [], { chosenId, lastId }, backendNow())
    const playedId = commanded && isPlayed(commanded) ? commanded.id : ''
    useEffect(() => {
      if (!playedId) return
      keepChoice(key, playedId)
      choose(playedId)
    }, [key, playedId])
    const shared = { panel, heading, Screen, list, offered }
    return <Tournaments {...shared} selected={commanded} commands onChoose={choose} />
  }

interface TournamentsProps {
  panel: ClubPanel
  heading: Omit<Heading, 'looksBack'>
  Screen: ComponentType<ClubTournamentPanel>
  list: ReturnType<typeof useClubTournamentList>
  offered: ClubTournament[] | undefined
  selected: ClubTournament | undefined
  /** What is meant for one tournament may reach no other. */
  commands?: boolean
  onChoose: (id: string) => void
}

function Tournaments(props: TournamentsProps) {
  const { panel, heading, Screen, list, offered, selected, commands, onChoose } = props
  const record = useTournament(selected?.id)
  // The last tournament stays while another is read, so that the tab keeps its state.
  const [shown, setShown] = useState<Tournament>()
  if (record.data && record.data !== shown) setShown(record.data)
  return (
    <Stack gap="lg">
      <SectionHeading level={1} {...heading}>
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
            show(commands && shown?.id !== selected?.id ? undefined : shown)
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
