import { ActionIcon, UnstyledButton } from '@mantine/core'
import { useReducedMotion, useWindowEvent } from '@mantine/hooks'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import classes from './Slides.module.css'
import { useSlides } from './use-slides.ts'

interface SlidesProps<T> {
  /** Names them for those who can't see them. */
  label: string
  items: readonly T[]
  /** Seconds until the next one comes by itself; without it they stay. */
  pace?: number
  /** The first doesn't follow the last. */
  hasEnds?: boolean
  /**
   * A press does more than open something. One that began while they moved, or right afterwards, does nothing: it was
   * meant for the slide that has just left.
   */
  isBinding?: boolean
  /** They are what their dialog is about: the arrow keys turn them wherever the focus is. */
  hasAllKeys?: boolean
  children: (item: T) => ReactNode
}

/**
 * One at a time, turned with a finger, the arrow keys or the dots below. They don't move by themselves while
 * somebody touches them, points at them or has gone into them, nor where less motion is wanted.
 *
 *     <Slides label="Ближайшие турниры" items={tournaments} pace={5}>
 *       {(tournament) => <TournamentSlide tournament={tournament} />}
 *     </Slides>
 */
export function Slides<T extends { id: string }>(props: SlidesProps<T>) {
  const { label, items, pace, hasEnds = false, isBinding = false, hasAllKeys = false, children } = props
  const { strip, inView, show, turn, isStill } = useSlides(items.length, { hasEnds })
  const wantsLessMotion = useReducedMotion()
  const [isPointedAt, setIsPointedAt] = useState(false)
  const [isTouched, setIsTouched] = useState(false)
  const [isInside, setIsInside] = useState(false)
  const isMeant = useRef(true)
  const moves =
    Boolean(pace) && items.length > 1 && !wantsLessMotion && !isPointedAt && !isTouched && !isInside

  const turnByItself = useEffectEvent(() => turn(1))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each slide has its full time, however it came
  useEffect(() => {
    if (!moves || !pace) return
    const next = setTimeout(turnByItself, pace * 1000)
    return () => clearTimeout(next)
  }, [moves, pace, inView])

  const pointAt = (isOver: boolean) => (event: PointerEvent) =>
    event.pointerType === 'mouse' && setIsPointedAt(isOver)
  const turnWithKeys = (event: Pick<KeyboardEvent, 'key' | 'preventDefault'>) => {
    const by = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    if (!by) return
    event.preventDefault()
    turn(by)
  }
  useWindowEvent('keydown', (event) => {
    if (hasAllKeys) turnWithKeys(event)
  })
  // Switched off, a button would lose the focus to the page.
  const endsAt = (last: number) =>
    hasEnds && inView === last && { 'aria-disabled': true, 'data-disabled': true }
  return (
    <section
      className={classes.slides}
      aria-roledescription="карусель"
      aria-label={label}
      onPointerEnter={pointAt(true)}
      onPointerLeave={pointAt(false)}
      onTouchStart={() => setIsTouched(true)}
      onTouchEnd={() => setIsTouched(false)}
      onTouchCancel={() => setIsTouched(false)}
      onFocus={(event) => setIsInside(event.target.matches(':focus-visible'))}
      onBlur={() => setIsInside(false)}
      onKeyDown={hasAllKeys ? undefined : turnWithKeys}
    >
      <ul
        className={classes.strip}
        {...strip}
        onPointerDownCapture={() => {
          isMeant.current = isStill()
        }}
        onClickCapture={(event) => {
          // Keys mean what has the focus.
          if (!isBinding || !event.detail || (isMeant.current && isStill())) return
          event.preventDefault()
          event.stopPropagation()
        }}
      >
        {items.map((item) => (
          <li key={item.id}>{children(item)}</li>
        ))}
      </ul>
      {items.length > 1 && (
        <div className={classes.controls} data-stepper>
          <ActionIcon aria-label="Назад" onClick={() => turn(-1)} {...endsAt(0)}>
            <ChevronLeft />
          </ActionIcon>
          {items.map(({ id }, index) => (
            <UnstyledButton
              key={id}
              className={classes.dot}
              aria-label={`${index + 1} из ${items.length}`}
              aria-current={index === inView || undefined}
              onClick={() => show(index)}
            />
          ))}
          <ActionIcon aria-label="Вперёд" onClick={() => turn(1)} {...endsAt(items.length - 1)}>
            <ChevronRight />
          </ActionIcon>
        </div>
      )}
    </section>
  )
}
