/*
 * Lays out the hall clock from a tournament record, a timer and the entries and counts that may
 * arrive later. The timer is read here through small selectors for colour, breaks and the level
 * announcement, and is also handed to the pieces, which get their own figures from it. The record
 * decides between two faces: the running clock, or the end face once the tournament is over or
 * forgotten. The theme is kept in local storage and chooses the decoration.
 */
import { useLocalStorage } from '@mantine/hooks'
import type { CSSProperties } from 'react'
import { useScreenAwake } from '@/core/device/screen-awake.ts'
import { useRootClass } from '@/ui/theme/use-root-class.ts'
import type { Tournament } from '../../record/queries.ts'
import { isOver, isUnderWay, TOURNAMENT_STATUS_LABELS } from '../../record/statuses.ts'
import type { Entry } from '../../seating/queries.ts'
import { bigBlindToPlay } from '../../structures/levels/levels.ts'
import { isRunning } from '../clock.ts'
import { countPlayedLevels } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import { nightSky, urgencyOf } from './appearance.ts'
import { CoffeeBreakParticles } from './decor/CoffeeBreakParticles.tsx'
import { FloatingFootballs } from './decor/FloatingFootballs.tsx'
import { FootballPitch } from './decor/FootballPitch.tsx'
import classes from './ExternalTimerScreen.module.css'
import type { ExternalTimer } from './external-timer.ts'
import { BlindsColumn } from './pieces/BlindsColumn.tsx'
import { EndFace } from './pieces/EndFace.tsx'
import { ExternalTimerLevelTransition } from './pieces/ExternalTimerLevelTransition.tsx'
import { LevelLine } from './pieces/LevelLine.tsx'
import { StackColumn } from './pieces/StackColumn.tsx'
import { Ticker } from './pieces/Ticker.tsx'
import { TimeLeftBar } from './pieces/TimeLeftBar.tsx'
import { TimerRing } from './pieces/TimerRing.tsx'
import { TournamentHeader } from './pieces/TournamentHeader.tsx'
import type { Counts } from './use-external-timer-data.ts'

interface ExternalTimerScreenProps {
  tournament: Tournament
  timer: ExternalTimer
  /** Undefined until they are read, and with them the counts. */
  entries: readonly Entry[] | undefined
  /**
   * While this is undefined the stack column is left out and the rest of the clock is shown
   * without it.
   */
  counts: Counts | undefined
}

/** Seen from the far end of the hall: first the time, then the blinds, then everything else. */
export function ExternalTimerScreen({ tournament, timer, entries = [], counts }: ExternalTimerScreenProps) {
  useRootClass(classes.hall)
  // Reading the storage during the first render avoids a flash of the dark default on a screen set
  // to light. With String in both directions the stored value is the bare word light, not a JSON
  // string in quotes.
  const [theme, setTheme] = useLocalStorage({
    key: 'timer-theme',
    defaultValue: 'dark',
    getInitialValueInEffect: false,
    serialize: String,
    deserialize: String,
  })
  // Any stored value other than light counts as dark.
  const isDarkTheme = theme !== 'light'
  // Takes the place of the urgency in the markup: a clock stopped with 8 seconds left is marked
  // standing, not critical.
  const isStanding = useClock(timer, ({ shown }) => !isRunning(shown))
  const urgency = useClock(timer, ({ currentTime }) => urgencyOf(currentTime))
  const isChanging = useClock(timer, ({ levelTransition }) => levelTransition)
  // isBreak stays inside the rest object, which leaves its name free for the stricter value below:
  // a break no longer counts once the tournament has ended.
  const { levels, number, blinds, ante, ...level } = useLevel(timer)
  const { status, is_forgotten } = tournament
  const hasEnded = isOver(status) || is_forgotten
  const isBreak = level.isBreak && !hasEnded
  // The screen is kept awake only as long as there is a clock to watch.
  useScreenAwake(!hasEnded)
  // A status without a label is shown as its raw value.
  const word = isUnderWay(status) ? 'LIVE' : (TOURNAMENT_STATUS_LABELS[status] ?? status)
  // Being forgotten outweighs the status, so such a tournament is not called LIVE even if its
  // record still says it is under way.
  const state = is_forgotten ? 'Прошёл' : word
  const played = countPlayedLevels(levels, number)
  // With no levels the total of 0 is passed on as the progress, because 0 / 0 would give NaN, fail
  // each comparison in nightSky and end in the dark red. With 9 of 20 played the progress is 0.45
  // and the hue 210 - 0.15 * 200 = 180.
  const sky = nightSky(played.total && played.played / played.total)

  // data-break is true or left out altogether, since React would write false as the text "false"
  // and a selector for the bare attribute would still match.
  return (
    <div
      className={classes.screen}
      data-theme={isDarkTheme ? 'dark' : 'light'}
      data-urgency={isStanding ? 'standing' : urgency}
      data-break={isBreak || undefined}
      style={
        { '--hue': sky.hue, '--saturation': sky.saturation, '--lightness': sky.lightness } as CSSProperties
      }
    >
      {!isDarkTheme && <FootballPitch />}
      {isBreak && (isDarkTheme ? <CoffeeBreakParticles /> : <FloatingFootballs />)}
      <TournamentHeader
        tournament={tournament}
        counts={counts}
        played={played}
        state={state}
        isDarkTheme={isDarkTheme}
        onThemeChange={() => setTheme(isDarkTheme ? 'light' : 'dark')}
      />
      {hasEnded ? (
        <EndFace tournament={tournament} entries={entries} counts={counts} />
      ) : (
        <>
          <main className={classes.main}>
            <BlindsColumn timer={timer} />
            <TimerRing timer={timer} tournament={tournament} isDarkTheme={isDarkTheme} />
            {counts && (
              <StackColumn
                tournament={tournament}
                counts={counts}
                bigBlind={bigBlindToPlay(levels, number) ?? blinds.big_blind}
              />
            )}
          </main>
          <TimeLeftBar timer={timer} />
          <LevelLine timer={timer} />
          <Ticker name={tournament.name} blinds={isBreak ? null : blinds} counts={counts} state={state} />
        </>
      )}
      {isChanging && !hasEnded && (
        <ExternalTimerLevelTransition
          key={number}
          level={number}
          smallBlind={blinds.small_blind}
          bigBlind={blinds.big_blind}
          isBreak={isBreak}
          ante={ante}
          isDarkTheme={isDarkTheme}
        />
      )}
    </div>
  )
}
