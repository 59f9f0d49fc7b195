/*
 * Heads the section of tournaments being played with their number and two totals, then draws a
 * RunningTournament card for each. It holds no state, as the list, the totals and the handler come
 * from the parent.
 */
import { Badge, SimpleGrid } from '@mantine/core'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { OpenTournament } from './queries.ts'
import { RunningTournament } from './RunningTournament.tsx'

interface RunningTournamentsProps {
  tournaments: OpenTournament[]
  /**
   * This and points are taken as given and not added up from tournaments, so the caller decides
   * what they cover.
   */
  playing: number
  points: number
  onOpen: (id: string) => void
}

/**
 * The id is bound to onOpen for each card, so a card can report a press without passing anything
 * back.
 */
export const RunningTournaments = ({ tournaments, playing, points, onOpen }: RunningTournamentsProps) => (
  <section>
    <SectionHeading
      title={
        <>
          На столах{' '}
          <Badge variant="filled" color="live">
            {tournaments.length} live
          </Badge>
        </>
      }
      caption={
        <>
          <span>Мониторинг в реальном времени</span>
          <span>Игроков: {playing}</span>
          <span>RPS пул: {formatNumber(points)}</span>
        </>
      }
    />
    <SimpleGrid minColWidth="24rem" autoFlow="auto-fit" mt="sm">
      {tournaments.map((tournament) => (
        <RunningTournament key={tournament.id} tournament={tournament} onOpen={() => onOpen(tournament.id)} />
      ))}
    </SimpleGrid>
  </section>
)
