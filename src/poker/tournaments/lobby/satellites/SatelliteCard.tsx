/*
 * Draws one tournament as a card with its start, field, main figures, prizes and the player's
 * step. The status sets the tone and the badges, while the seats bar and the start delay work out
 * their own state from the same tournament. The card doesn't open the details itself: a press is
 * passed to the caller.
 */
import { Badge, Text } from '@mantine/core'
import { useToday } from '@/core/device/use-now.ts'
import { resolveTournamentBackground } from '@/tournament/record/backgrounds.ts'
import { formatStack } from '@/tournament/schedule/facts.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatField, formatFormat, formatMinutes, formatPrice, formatStart } from '../../facts.ts'
import { isInPlay } from '../../online-entry.ts'
import { formatPrizes } from '../../prizes.ts'
import type { ListedTournament } from '../../queries.ts'
import { SatelliteActionButton } from './SatelliteActionButton.tsx'
import classes from './Satellites.module.css'
import { SeatsBar } from './SeatsBar.tsx'
import { StartDelay } from './StartDelay.tsx'
import type { SatelliteSteps } from './use-satellites.ts'

/**
 * The largest number of free seats that the card still points out.
 */
const FEW_SEATS = 3

interface SatelliteCardProps {
  tournament: ListedTournament
  steps: SatelliteSteps
  /**
   * Called on a press of the card; where the details appear is up to the parent.
   */
  onOpenDetails: () => void
}

/** A tournament where there is room; a press opens all about it. */
export function SatelliteCard({ tournament, steps, onOpenDetails }: SatelliteCardProps) {
  const { name, status, max_players, entry_count, level_duration } = tournament
  // One flag drives both the tone of the card and the LIVE badge, so they change together.
  const isLive = isInPlay(status)
  // With 9 places and 7 entries 2 are left and the notice shows. A full field gives 0, more
  // entries than places a negative number, and both hide it.
  const left = max_players - entry_count
  // The badges don't exclude each other: the open one goes by the status and the late registration
  // one by its own flag, so a card can carry both. The start is written relative to the current
  // day from useToday, and the prizes are worked out for the present number of entries.
  return (
    <Card
      title={name}
      caption={`${formatStart(tournament, useToday())} · ${formatField(tournament)}`}
      picture={resolveTournamentBackground('default')}
      tone={isLive ? 'live' : undefined}
      onClick={onOpenDetails}
      actions={
        <>
          {isLive && (
            <Badge color="live" leftSection={<LiveDot />}>
              LIVE
            </Badge>
          )}
          {status === 'registration' && <Badge>Открыт</Badge>}
          {tournament.late_registration_enabled && <Badge variant="default">Late Reg</Badge>}
        </>
      }
      footer={
        <>
          <SatelliteActionButton tournament={tournament} steps={steps} />
          <Text className={classes.prize}>{formatPrizes(tournament, entry_count)}</Text>
        </>
      }
    >
      <Figures
        isPlain
        items={[
          ['Взнос', formatPrice(tournament)],
          ['Стек', formatStack(tournament.starting_chips)],
          ['Уровень', formatMinutes(level_duration)],
          ['Формат', formatFormat(tournament)],
        ]}
      />
      <SeatsBar tournament={tournament} />
      <StartDelay tournament={tournament} />
      {left > 0 && left <= FEW_SEATS && (
        <Text size="sm" fw={700} c="danger.3">
          Осталось {left}
        </Text>
      )}
    </Card>
  )
}
