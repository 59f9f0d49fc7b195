/*
 * Greets the visitor with a full screen whose progress is staged: nothing measures real loading,
 * timers and random steps push the number to 100. One effect drives it all: it marks the visit,
 * then takes a short way for phones and narrow windows or a ticking way with sounds for the rest.
 * Both ways end by hiding the screen and telling the parent through `onLoadingComplete`. The sound
 * button changes `hasSound` alone, and since `useLoadingSounds` keeps returning the same
 * functions, pressing it doesn't start the sequence again.
 */
import { ActionIcon } from '@mantine/core'
import { Volume2, VolumeX } from 'lucide-react'
import { type CSSProperties, useEffect, useEffectEvent, useState } from 'react'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import { siteName } from '../site/platform-name.ts'
import classes from './LoadingScreen.module.css'
import { useLoadingSounds } from './use-loading-sounds.ts'
import { markVisited } from './visit.ts'

const PHONE = /Android|webOS|iPhone|iPad|iPod|BlackBerry|IEMobile|Opera Mini/i
/**
 * A window 1023 pixels wide takes the short way, one of 1024 the long way unless the user agent
 * matches `PHONE`.
 */
const WIDE_PX = 1024
const TICK_MS = 40

/**
 * Ordered from the highest threshold down, because the first one reached wins: at 60 the search
 * passes 100 and 75 and stops at 50. The entry for 0 has to stay last, or it would hide those
 * after it.
 */
const STAGES: [from: number, text: string][] = [
  [100, '• Готово!'],
  [75, '• Финальная проверка...'],
  [50, '• Подключение к рейтингу RPS...'],
  [25, '• Загрузка турниров...'],
  [0, '• Инициализация системы...'],
]

const between = (from: number, to: number) => from + Math.random() * (to - from)

/** Twelve sparks, each on a way of its own from the middle of the window. */
const scatter = () =>
  Array.from({ length: 12 }, () => ({
    '--x': `${between(-50, 50)}vw`,
    '--y': `${between(-50, 50)}vh`,
    animationDuration: `${between(2, 4)}s`,
    animationDelay: `${between(0, 2)}s`,
  })) as CSSProperties[]

/** The brand's greeting on the first visit; the page loads underneath. */
export function LoadingScreen({ onLoadingComplete }: { onLoadingComplete: () => void }) {
  const [progress, setProgress] = useState(0)
  const [isHidden, setIsHidden] = useState(false)
  const [hasSound, setHasSound] = useState(false)
  // `scatter` is handed over uncalled, so React runs it for the first render alone; otherwise the
  // sparks would jump to new ways with each step of the progress.
  const [particles] = useState(scatter)
  const sounds = useLoadingSounds(hasSound)
  // Reads the newest callback when a timer fires, without making the effect depend on it; a parent
  // that passes a new function on each render would otherwise restart the sequence.
  const complete = useEffectEvent(onLoadingComplete)

  useEffect(() => {
    markVisited()
    const timers: ReturnType<typeof setTimeout>[] = []
    const after = (ms: number, work: () => void) => timers.push(setTimeout(work, ms))
    // Kept beside the state, since `tick` needs the current value at once and the `progress` it
    // closes over would stay that of the first render.
    let reached = 0
    // A step adds 25 to 75, so it takes two to four ticks to arrive at 100.
    const tick = () => {
      const next = reached + between(25, 75)
      // A spark sounds when a step crosses a multiple of 30, once however many it crosses: from 25
      // to 55 it does, from 30 to 55 it doesn't.
      if (Math.floor(next / 30) > Math.floor(reached / 30)) sounds.playSpark()
      reached = Math.min(next, 100)
      setProgress(reached)
      if (reached < 100) return after(TICK_MS, tick)
      sounds.playPowerUp()
      after(100, () => setIsHidden(true))
      // Comes 150 ms after hiding, so that the hidden state is on screen for a moment before the
      // parent is told.
      after(250, () => complete())
    }
    if (PHONE.test(navigator.userAgent) || window.innerWidth < WIDE_PX) {
      setProgress(100)
      after(300, () => {
        setIsHidden(true)
        complete()
      })
    } else {
      sounds.playHum()
      after(TICK_MS, tick)
    }
    // Leaving early stops the whole chain, so the callback can't fire after unmounting; clearing
    // timers that have already run does nothing.
    return () => timers.forEach(clearTimeout)
  }, [sounds])

  const stage = STAGES.find(([from]) => progress >= from)?.[1]
  return (
    <div className={classes.screen} data-hidden={isHidden || undefined}>
      {particles.map((style, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the sparks never change places
        <i key={index} className={classes.particle} style={style} />
      ))}
      <ActionIcon
        className={classes.sound}
        aria-label={hasSound ? 'Выключить звук' : 'Включить звук'}
        onClick={() => setHasSound(!hasSound)}
      >
        {hasSound ? <Volume2 size={22} /> : <VolumeX size={22} />}
      </ActionIcon>

      <div className={classes.frame}>
        <span className={classes.turning} />
        {['top left', 'top right', 'bottom right', 'bottom left'].map((corner) => (
          <span key={corner} className={classes.corner} data-corner={corner} />
        ))}
        <img src={BRAND_LOGO} alt="" />
      </div>
      <div className={classes.name}>
        <strong className="display">{siteName()}</strong>
        <p>Poker Club</p>
      </div>

      <div className={classes.progress}>
        <div className={classes.track}>
          <div style={{ width: `${progress}%` }} />
        </div>
        <div className={classes.figures}>
          <span>Загрузка системы</span>
          <span className="figures">{Math.floor(progress)}%</span>
        </div>
        <p key={stage} className={classes.stage} role="status">
          {stage}
        </p>
      </div>
      <p className={classes.warning}>
        <strong>Внимание:</strong> Только для совершеннолетних • 18+
      </p>
    </div>
  )
}
