/*
 * Lays out the live page of one tournament: ring clock, blinds, player figures, prize, controls
 * and tools. The parts that follow the clock are all given the same `clock` and read its state
 * themselves, while the counts are worked out here from the registrations and stay undefined until
 * those arrive. Two states link distant parts: the ring's visibility brings up the bar in the
 * header, and the open full-window clock silences the sounds of this page. Once the tournament is
 * over, the controls and clock tools go, while the figures and the TV button stay.
 */
import { ActionIcon, Button, Tooltip } from '@mantine/core'
import { useIntersection } from '@mantine/hooks'
import { Maximize, Monitor, RadioTower, RotateCcw, Volume2, VolumeX } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatKnown, formatNumber } from '@/ui/text/format.ts'
import { ForgottenNote } from '../../record/ForgottenNote.tsx'
import { allowsReentry, formatName } from '../../record/formats.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { isOver, isUnderWay } from '../../record/statuses.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { openExternalTimer } from '../external/open-external-timer.ts'
import { countTournament, OVERVIEW_COUNTING } from '../statistics.ts'
import { SystemCounters } from '../system/SystemCounters.tsx'
import { SystemHealth } from '../system/SystemHealth.tsx'
import { useClock } from '../use-clock.ts'
import { useTimerSounds } from '../use-timer-sounds.ts'
import { ClockBar } from './ClockBar.tsx'
import { ClockControls } from './ClockControls.tsx'
import { LevelChanges } from './LevelChangeBanner.tsx'
import { CurrentBlinds, NextBreak, NextLevel } from './LevelFigures.tsx'
import { LevelStrip } from './LevelStrip.tsx'
import { RingClock } from './RingClock.tsx'
import classes from './TournamentOverview.module.css'

/**
 * The dynamic import lets a bundler keep the full-window clock apart from this page's code. The
 * module has a named export, so the loader has to pick the component out of it.
 */
const FullscreenTimerDisplay = optional(
  async () => (await import('../fullscreen/FullscreenTimerDisplay.tsx')).FullscreenTimerDisplay,
)

interface TournamentOverviewProps {
  clock: RunningClock
  /**
   * Gives the name, the format and the id for the external timer. The status shown here is taken
   * from the clock instead.
   */
  tournament: Tables<'tournaments'>
  /** Undefined until they are read. */
  registrations: Parameters<typeof countTournament>[1] | undefined
  /** Says that nobody can enter again, in place of a count that stays 0. */
  showsFreezeout?: boolean
  /** The page says above which tournament this is, and how it stands. */
  isNamedAbove?: boolean
  /** What can be done to the tournament itself, at the end of the controls. */
  statusControls: ReactNode
  /** The panel for its players. */
  children: ReactNode
}

/** One tournament live: its clock with the controls, its blinds, its field and its prize. */
export function TournamentOverview(props: TournamentOverviewProps) {
  const { clock, tournament, registrations, showsFreezeout, isNamedAbove, statusControls, children } = props
  // Read from the clock's state, not from `tournament`, so the badge, the live mark and the
  // disappearance of the controls go along with what the clock shows.
  const status = useClock(clock, ({ shown }) => shown.status)
  const pointsPerRouble = usePointsPerRouble(tournament)
  // While registrations are undefined so is `field`: the header's count and the parts of the prize
  // are left out, and the other figures hand undefined to `formatKnown`. An empty list is already
  // a value and is counted.
  const field =
    registrations && countTournament(tournament, registrations, OVERVIEW_COUNTING, pointsPerRouble)
  // The observer's area begins 60 pixels below the top of the window, and it reports when half of
  // the ring crosses that edge. `entry` is null before the first report, so the bar waits for it
  // and doesn't flash up while the page opens.
  const ring = useIntersection({ rootMargin: '-60px 0px 0px', threshold: 0.5 })
  // Works in three places: it opens the dialog, mounts the display inside it, and mutes
  // `ClockTools`. Both ways of closing, the dialog's and the display's own, must set it back to
  // false, or this page would stay silent.
  const [isFullWindow, setIsFullWindow] = useState(false)
  // Kept here and not in the full-window display, which is unmounted on closing: the text is still
  // there when it is opened again. Leaving the page loses it.
  const [slogan, setSlogan] = useState('')
  // "Freezeout" replaces the re-entry count only if the page asks for it, the format allows no
  // re-entry and none has been counted. A single counted re-entry brings the number back, even in
  // such a format. The full-window clock needs the registrations, so its button and its content
  // both wait for them.
  return (
    <div className={classes.overview} data-named={!isNamedAbove || undefined}>
      {ring.entry && !ring.entry.isIntersecting && <ClockBar clock={clock} />}
      <ForgottenNote tournament={tournament} />
      <section className={classes.card} data-live={isUnderWay(status) || undefined}>
        <header className={classes.header}>
          {!isNamedAbove && (
            <>
              <h1>{tournament.name}</h1>
              <TournamentStatusBadge status={status} size="lg" />
            </>
          )}
          <span className={classes.format}>{formatName(tournament.tournament_format)}</span>
          {field && (
            <span className={classes.field}>
              {field.waiting > 0 && <span>Ждут {field.waiting}</span>}
              <span>
                Играют <strong>{field.activePlayers}</strong>/{field.entries}
              </span>
            </span>
          )}
        </header>
        <div className={classes.columns}>
          <div ref={ring.ref} className={classes.clock}>
            <RingClock clock={clock} />
          </div>
          <div className={classes.current}>
            <CurrentBlinds clock={clock} />
          </div>
          <div className={classes.next}>
            <NextLevel clock={clock} />
          </div>
          <div className={classes.break}>
            <NextBreak clock={clock} />
          </div>
          <div className={classes.figures}>
            <Figures
              isPlain
              items={[
                ['Ср. стек', formatKnown(field?.averageStack)],
                ['В фишках', formatKnown(field?.totalChips)],
                showsFreezeout && !allowsReentry(tournament.tournament_format) && !field?.totalReentries
                  ? ['Формат', 'Freezeout']
                  : ['Re-entry', formatKnown(field?.totalReentries)],
                ['Выбыло', formatKnown(field?.eliminated)],
              ]}
            />
          </div>
          <div className={classes.prize}>
            <h2>Призовой фонд</h2>
            <strong className="figures">{formatKnown(field?.rpsPool)} RPS</strong>
            {field && (
              <small>
                Орг: {formatNumber(field.poolParts.entries)} · Re: {formatNumber(field.poolParts.reentries)} ·
                Add: {formatNumber(field.poolParts.addons)}
              </small>
            )}
          </div>
        </div>
        <LevelStrip clock={clock} />
        <LevelChanges clock={clock} />
      </section>
      {!isOver(status) && (
        <div className={classes.dock}>
          <ClockControls clock={clock} tournament={tournament} />
        </div>
      )}
      <div className={classes.tools}>
        {!isOver(status) && <ClockTools clock={clock} isHidden={isFullWindow} />}
        {registrations && (
          <Tool
            name="Часы на весь экран"
            icon={<Maximize size={20} />}
            onClick={() => setIsFullWindow(true)}
          />
        )}
        <Tooltip label="Внешний таймер">
          <Button
            variant="default"
            px="sm"
            leftSection={<Monitor size={20} />}
            aria-label="Внешний таймер на ТВ"
            onClick={() => openExternalTimer(tournament.id)}
          >
            ТВ
          </Button>
        </Tooltip>
      </div>
      <div className={classes.status}>{statusControls}</div>
      <OnceOpen isOpen={isFullWindow} onClose={() => setIsFullWindow(false)}>
        {isFullWindow && registrations && (
          <FullscreenTimerDisplay
            clock={clock}
            tournament={tournament}
            registrations={registrations}
            slogan={slogan}
            onSloganChange={setSlogan}
            onClose={() => setIsFullWindow(false)}
          />
        )}
      </OnceOpen>
      {children}
      <section className={classes.system}>
        <h2>Вся система</h2>
        <SystemCounters />
        <SystemHealth />
      </section>
    </div>
  )
}

/** Behind the full-window clock, which has sounds of its own, these stay silent. */
function ClockTools({ clock, isHidden }: { clock: RunningClock; isHidden: boolean }) {
  // Lives only as long as this component: it begins with sound on at each mount, and nothing
  // stores the choice.
  const [hasSound, setHasSound] = useState(true)
  // The hook has to run on every render, so silence is passed as an argument and not made by
  // skipping the call. `hasSound` itself stays untouched, so after the full-window clock closes,
  // the director's earlier choice holds again.
  useTimerSounds(clock, hasSound && !isHidden)
  const isController = useClock(clock, ({ control }) => control.isController)
  const controllerInfo = useClock(clock, ({ control }) => control.controllerInfo)
  // The text describes the state when this device controls the clock and the action when it
  // doesn't. For screen readers `controllerInfo` is added after a dot, and `filter(Boolean)` drops
  // it along with the dot when it is empty.
  const controllerText = isController ? 'Это устройство — контроллер' : 'Назначить контроллером'
  return (
    <>
      <Tool name="Сбросить время уровня" icon={<RotateCcw size={20} />} onClick={clock.onResetTimer} />
      <Tool
        name={hasSound ? 'Выключить звук' : 'Включить звук'}
        icon={hasSound ? <Volume2 size={20} /> : <VolumeX size={20} />}
        onClick={() => setHasSound(!hasSound)}
      />
      <Tooltip label={controllerText}>
        <ActionIcon
          className={classes.controller}
          variant={isController ? 'light' : 'default'}
          color="live"
          aria-label={[controllerText, controllerInfo].filter(Boolean).join(' · ')}
          aria-pressed={isController}
          onClick={clock.onToggleMobileController}
        >
          <RadioTower size={20} />
          {controllerInfo && <span className={classes.controllerInfo}>{controllerInfo}</span>}
        </ActionIcon>
      </Tooltip>
    </>
  )
}

/**
 * The button holds only an icon, so the name is given twice: as a tooltip for the eye and as a
 * label for screen readers.
 */
const Tool = ({ name, icon, onClick }: { name: string; icon: ReactNode; onClick: () => void }) => (
  <Tooltip label={name}>
    <ActionIcon variant="default" aria-label={name} onClick={onClick}>
      {icon}
    </ActionIcon>
  </Tooltip>
)
