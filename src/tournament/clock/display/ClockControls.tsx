/*
 * Draws the director's buttons for one clock and passes each tap on to it. The large button goes
 * through `toggleClock`, which may ask first and gives up if a colleague has changed the clock
 * meanwhile; the smaller ones call the clock's own handlers directly. What the large button says
 * and shows follows the clock's state and whether the screen has status buttons.
 */
import { UnstyledButton } from '@mantine/core'
import { ChevronLeft, ChevronRight, Minus, Pause, Play, Plus, Square } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Planned } from '../../record/confirm-start.tsx'
import { isLive } from '../../record/statuses.ts'
import { isRunning } from '../clock.ts'
import { toggleClock } from '../confirm-play.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { useClock } from '../use-clock.ts'
import classes from './ClockControls.module.css'

/** What a director reaches for without looking: start and pause in the middle, the rest around it. */
export function ClockControls({ clock, tournament }: { clock: RunningClock; tournament: Planned }) {
  // `onTimerAdjust` is given seconds with a sign: the minute buttons pass -60 and 60.
  const { onNextLevel, onPrevLevel, onTimerAdjust, screen } = clock
  const isCounting = useClock(clock, ({ shown }) => isRunning(shown))
  // Only chooses between the words for beginning and going on; what the tap does is decided in
  // `toggleClock`.
  const hasBegun = useClock(clock, ({ shown }) => isLive(shown.status))
  // Beside it stands the tournament's own pause.
  const Icon = !isCounting ? Play : screen.hasStatusButtons ? Square : Pause
  // The pair is ordered by what the tap will do: the first word while the clock counts, the second
  // while it stands.
  const [stop, start] = screen.hasStatusButtons
    ? ['Стоп', 'Старт']
    : ['Пауза', hasBegun ? 'Продолжить' : 'Начать']
  return (
    <section className={classes.controls} aria-label="Часы">
      <UnstyledButton
        className={classes.toggle}
        data-counting={isCounting || undefined}
        onClick={() => toggleClock(clock, tournament)}
      >
        <Icon size={28} fill="currentColor" aria-hidden />
        {isCounting ? stop : start}
      </UnstyledButton>
      <Tap area="less" name="-1 мин" isStepper onTap={() => onTimerAdjust(-60)}>
        <Minus size={18} aria-hidden />1 мин
      </Tap>
      <Tap area="more" name="+1 мин" isStepper onTap={() => onTimerAdjust(60)}>
        <Plus size={18} aria-hidden />1 мин
      </Tap>
      <Tap area="previous" name="Предыдущий уровень (LVL)" onTap={onPrevLevel}>
        <ChevronLeft size={22} aria-hidden />
        LVL
      </Tap>
      <Tap area="next" name="Следующий уровень (LVL)" onTap={onNextLevel}>
        LVL
        <ChevronRight size={22} aria-hidden />
      </Tap>
    </section>
  )
}

interface TapProps {
  area: string
  /**
   * Serves as both tooltip and accessible name, since the visible text is the same "1 мин" or
   * "LVL" on two buttons.
   */
  name: string
  /** Each of several quick taps counts. */
  isStepper?: boolean
  onTap: () => void
  children: ReactNode
}

const Tap = ({ area, name, isStepper, onTap, children }: TapProps) => (
  <UnstyledButton
    className={classes.tap}
    style={{ gridArea: area }}
    aria-label={name}
    title={name}
    data-stepper={isStepper}
    onClick={onTap}
  >
    {children}
  </UnstyledButton>
)
