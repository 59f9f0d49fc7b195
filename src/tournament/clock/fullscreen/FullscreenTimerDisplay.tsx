/*
 * Fills the window with the director's view of a tournament: header, level, countdown, blinds,
 * figures and controls. The window itself reads only the level and the status from the clock; the
 * seconds are read further down, in Countdown and in the figures, so a tick need not redraw the
 * whole window. Once the status is over, its label takes the place of the level and the controls
 * are gone. The level cues go with them, since they run inside FullscreenControls.
 */
import { UnstyledButton } from '@mantine/core'
import { X } from 'lucide-react'
import { platformName } from '@/core/site/platform-name.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import type { Planned } from '../../record/confirm-start.tsx'
import type { FeeColumns } from '../../record/fields.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { isOver, TOURNAMENT_STATUS_LABELS } from '../../record/statuses.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { urgencyOf } from '../external/appearance.ts'
import { clockText, percentPassed } from '../levels.ts'
import { countTournament, FULLSCREEN_COUNTING } from '../statistics.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import { ClubQrCode } from './ClubQrCode.tsx'
import { FullscreenControls } from './FullscreenControls.tsx'
import { FullscreenFigures } from './FullscreenFigures.tsx'
import classes from './FullscreenTimerDisplay.module.css'
import { GlitchText } from './GlitchText.tsx'
import { LevelBoxes } from './LevelBoxes.tsx'
import { Slogan } from './Slogan.tsx'

interface FullscreenTimerDisplayProps {
  clock: RunningClock
  /**
   * Holds the columns that the counts, the points rate and the start button need, besides the club
   * whose code is shown in the corner.
   */
  tournament: FeeColumns &
    Planned & { clan_id: string | null; starting_chips: number; points_per_rouble: number | null }
  /**
   * Typed by the second parameter of countTournament, so a change to what it counts shows up here
   * as a type error.
   */
  registrations: Parameters<typeof countTournament>[1]
  slogan?: string
  /** Without it the slogan can't be edited. */
  onSloganChange?: (slogan: string) => void
  onClose: () => void
}

/** The director's own clock over the whole window: light, for bright halls, and with its controls at hand. */
export function FullscreenTimerDisplay(props: FullscreenTimerDisplayProps) {
  const { clock, tournament, registrations, slogan, onSloganChange, onClose } = props
  const { number, isBreak } = useLevel(clock)
  // Taken from the clock and not from the tournament prop, so the level line and the controls
  // change as soon as the clock's own record does.
  const status = useClock(clock, ({ shown }) => shown.status)
  // The rate is passed on to countTournament below, which gets it beside the fees and the
  // registrations.
  const pointsPerRouble = usePointsPerRouble(tournament)
  // Shown only while the tournament isn't over; a break hides the level's number.
  const played = isBreak ? 'ПЕРЕРЫВ' : `Уровень ${number}`
  return (
    <Modal
      opened
      fullScreen
      withCloseButton={false}
      padding={0}
      aria-label="Таймер на весь экран"
      classNames={{ content: classes.window, body: classes.display }}
      onClose={onClose}
    >
      <header className={classes.header}>
        <div className={classes.brand}>
          <span className={classes.logo}>
            <img src={BRAND_LOGO} alt="" />
            <i />
            <i />
            <i />
            <i />
          </span>
          <div>
            <GlitchText text={platformName().toUpperCase()} />
            <div className={classes.club}>POKER CLUB</div>
          </div>
        </div>
        <div className={classes.title}>
          <h1>{tournament.name}</h1>
          <Slogan text={slogan} onChange={onSloganChange} />
        </div>
        <div className={classes.corner}>
          <ClubQrCode clubId={tournament.clan_id} />
          <UnstyledButton className={classes.close} aria-label="Закрыть" data-autofocus onClick={onClose}>
            <X size="2em" />
          </UnstyledButton>
        </div>
      </header>
      <p className={classes.level}>{isOver(status) ? TOURNAMENT_STATUS_LABELS[status] : played}</p>
      <Countdown clock={clock} />
      <LevelBoxes clock={clock} />
      <FullscreenFigures
        clock={clock}
        counts={countTournament(tournament, registrations, FULLSCREEN_COUNTING, pointsPerRouble)}
      />
      {!isOver(status) && <FullscreenControls clock={clock} tournament={tournament} />}
    </Modal>
  )
}

/**
 * Kept apart from the window because it is drawn anew whenever currentTime changes.
 */
function Countdown({ clock }: { clock: RunningClock }) {
  const { length } = useLevel(clock)
  const seconds = useClock(clock, ({ currentTime }) => currentTime)
  // The number of characters also goes into data-length, so the styles can tell a longer time from
  // a shorter one.
  const text = clockText(seconds)
  // The bar is full width and shifted left by the share still to play: 25 percent passed gives
  // -75%, and 100 gives 0%. A negative share, as when more time is left than the level's length,
  // is held at 0, so the bar stays at -100%.
  return (
    <>
      <p
        className={`display ${classes.time}`}
        data-urgency={urgencyOf(seconds)}
        data-length={text.length}
        role="timer"
      >
        {text}
      </p>
      <div className={classes.progress} aria-hidden>
        <div style={{ translate: `${Math.max(0, percentPassed(length, seconds)) - 100}%` }} />
      </div>
    </>
  )
}
