/*
 * Draws the tournament that the lobby puts forward, with its main prize, the time left or the
 * blinds, the field and the player's step. Whether it is in play decides between the live look and
 * the open one; a countdown appears only while the start is still ahead. A press opens the details
 * through the address, where TournamentInAddress picks the id up.
 */
import { Badge } from '@mantine/core'
import { useNow } from '@/core/device/use-now.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { formatField, formatLevel, startOf } from '../../facts.ts'
import { isInPlay } from '../../online-entry.ts'
import { findPrizes, formatPrize } from '../../prizes.ts'
import type { ListedTournament } from '../../queries.ts'
import { SatelliteActionButton } from './SatelliteActionButton.tsx'
import classes from './Satellites.module.css'
import { SeatsBar } from './SeatsBar.tsx'
import { StartDelay } from './StartDelay.tsx'
import { useOpenTournament } from './TournamentInAddress.tsx'
import { useCountdown } from './use-countdown.ts'
import type { SatelliteSteps } from './use-satellites.ts'

/**
 * Pads to two digits, so 7 becomes 07 and the width stays steady as the numbers run; a longer
 * number is left as it is.
 */
const CountdownUnit = ({ value, label }: { value: number; label: string }) => (
  <>
    {String(value).padStart(2, '0')}
    <small>{label}</small>
  </>
)

/**
 * Counts down to the tournament's start. Once no time remains it says that the start is now. Days
 * are left out at zero, so 0 days, 4 hours, 7 minutes and 9 seconds read as 04ч 07м 09с.
 */
function Countdown({ tournament }: { tournament: ListedTournament }) {
  const { days, hours, minutes, seconds, total } = useCountdown(startOf(tournament))
  if (!total) return 'Сейчас'
  return (
    <span className={classes.countdown}>
      {days > 0 && <CountdownUnit value={days} label="д" />}
      <CountdownUnit value={hours} label="ч" />
      <CountdownUnit value={minutes} label="м" />
      <CountdownUnit value={seconds} label="с" />
    </span>
  )
}

interface SatelliteFeaturedCardProps {
  tournament: ListedTournament
  steps: SatelliteSteps
}

/** The next tournament, with all that is needed to enter it; a press opens the rest. */
export function SatelliteFeaturedCard({ tournament, steps }: SatelliteFeaturedCardProps) {
  const { name, description, status, buy_in, small_blind, big_blind } = tournament
  const isRunning = isInPlay(status)
  // Undefined when there are no prizes, and then the figure for the main prize is left out.
  const [first] = findPrizes(tournament, tournament.entry_count)
  const details = useOpenTournament()
  const now = useNow()
  // Without a start time Date.parse gives NaN, and a comparison with NaN is false, so such a
  // tournament gets no countdown. One in play gets none either, whatever its start.
  const isAhead = !isRunning && Date.parse(startOf(tournament) ?? '') > now
  // Figures that don't apply are spread in as empty arrays, which leaves no gaps in the list. The
  // countdown and the blinds never appear together, since the first needs a tournament that isn't
  // running and the second one that is. The const assertions keep each pair a tuple of label and
  // value.
  return (
    <Card
      title={name}
      caption={description}
      tone={isRunning ? 'live' : 'accent'}
      onClick={() => details.open(tournament.id)}
      actions={
        <>
          {isRunning ? (
            <Badge color="live" leftSection={<LiveDot />}>
              Live
            </Badge>
          ) : (
            <Badge>Open</Badge>
          )}
          {buy_in === 0 && <Badge variant="default">FREE</Badge>}
        </>
      }
      footer={
        <>
          <SatelliteActionButton tournament={tournament} steps={steps} isFeatured />
          <StartDelay tournament={tournament} />
        </>
      }
    >
      <Figures
        isPlain
        items={[
          ...(first ? [['Главный приз', formatPrize(first)] as const] : []),
          ...(isAhead ? [['До старта', <Countdown key="start" tournament={tournament} />] as const] : []),
          ...(isRunning
            ? [
                [
                  `Блайнды ${formatNumber(small_blind)}/${formatNumber(big_blind)}`,
                  formatLevel(tournament),
                ] as const,
              ]
            : []),
          ['Игроки', formatField(tournament)],
        ]}
      />
      <SeatsBar tournament={tournament} />
    </Card>
  )
}
