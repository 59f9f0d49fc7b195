/*
 * Lays out a hall clock whose counts are already there, so all three columns are drawn from the
 * first render. Selectors on the timer give the urgency and the announcement of a level, while
 * useLevel gives the level itself, from which the sky colour and the break decoration follow. The
 * theme lives in component state and is copied to local storage, so it survives a reload.
 */
import { type CSSProperties, useState } from 'react'
import { countPlayedLevels } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import { nightSky, urgencyOf } from './appearance.ts'
import { BlindsColumn } from './BlindsColumn.tsx'
import { CoffeeBreakParticles } from './decor/CoffeeBreakParticles.tsx'
import { FloatingFootballs } from './decor/FloatingFootballs.tsx'
import { FootballPitch } from './decor/FootballPitch.tsx'
import { ExternalTimerLevelTransition } from './ExternalTimerLevelTransition.tsx'
import type { ExternalTimer } from './external-timer.ts'
import { HallHeader } from './HallHeader.tsx'
import { HallLevels } from './HallLevels.tsx'
import classes from './HallScreen.module.css'
import type { Tournament } from './queries.ts'
import { StackColumn } from './StackColumn.tsx'
import { Ticker } from './Ticker.tsx'
import { TimeLeftBar } from './TimeLeftBar.tsx'
import { TimerRing } from './TimerRing.tsx'
import type { Counts } from './use-external-timer-data.ts'

interface HallScreenProps {
  tournament: Tournament
  timer: ExternalTimer
  counts: Counts
}

/**
 * ExternalTimerScreen uses the same key and also stores the bare words dark and light, so a choice
 * made on one screen holds for the other. Change the key or the format in both places together.
 */
const STORED_THEME = 'timer-theme'

/** Seen from the far end of the hall: first the time, then the blinds, then everything else. */
export function HallScreen({ tournament, timer, counts }: HallScreenProps) {
  // The initializer runs only on mount. With nothing stored getItem gives null, which is not
  // light, so the screen starts dark.
  const [isDarkTheme, setIsDarkTheme] = useState(() => localStorage.getItem(STORED_THEME) !== 'light')
  // Goes by the seconds left alone: 45 seconds give late, whether or not the clock is running.
  const urgency = useClock(timer, ({ currentTime }) => urgencyOf(currentTime))
  const isChanging = useClock(timer, ({ levelTransition }) => levelTransition)
  const { levels, number, isBreak, blinds, ante } = useLevel(timer)
  const played = countPlayedLevels(levels, number)
  // The check of the total keeps 0 / 0 out when there are no levels. With 14 of 20 played the
  // progress is 0.7 and the hue 150 - 0.1 * 400 = 110.
  const sky = nightSky(played.total && played.played / played.total)

  // Storage and state are both derived from the theme of the current render, so they end up the
  // same. Writing storage alone would not redraw this screen.
  const changeTheme = () => {
    localStorage.setItem(STORED_THEME, isDarkTheme ? 'light' : 'dark')
    setIsDarkTheme(!isDarkTheme)
  }

  // During a break the ticker gets null in place of blinds. The announcement is keyed by the level
  // number, so a second change while the first is still shown mounts a fresh one instead of
  // continuing the old.
  return (
    <div
      className={classes.screen}
      data-theme={isDarkTheme ? 'dark' : 'light'}
      data-urgency={urgency}
      data-break={isBreak || undefined}
      style={
        { '--hue': sky.hue, '--saturation': sky.saturation, '--lightness': sky.lightness } as CSSProperties
      }
    >
      {!isDarkTheme && <FootballPitch />}
      {isBreak && (isDarkTheme ? <CoffeeBreakParticles /> : <FloatingFootballs />)}
      <HallHeader
        tournament={tournament}
        counts={counts}
        played={played}
        isDarkTheme={isDarkTheme}
        onThemeChange={changeTheme}
      />
      <main className={classes.main}>
        <BlindsColumn timer={timer} />
        <TimerRing timer={timer} tournament={tournament} isDarkTheme={isDarkTheme} />
        <StackColumn tournament={tournament} counts={counts} bigBlind={blinds.big_blind} />
      </main>
      <TimeLeftBar timer={timer} />
      <HallLevels timer={timer} />
      <Ticker name={tournament.name} blinds={isBreak ? null : blinds} counts={counts} />
      {isChanging && (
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
