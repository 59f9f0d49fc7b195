/*
 * Draws the ring in layers from back to front: glow, ball, shade and lines, ticks, track and, on
 * top, the running arc. All of it lies in a box of 100 by 100 round the point 50, 50. Only
 * RunningArc reads the clock; it turns the time left into a percentage that places both the arc
 * and its head, while the other layers depend on the theme alone or on nothing.
 */
import { type SVGProps, useId } from 'react'
import { percentPassed } from '../../levels.ts'
import { useClock } from '../../use-clock.ts'
import { Football } from '../decor/Football.tsx'
import type { ExternalTimer } from '../external-timer.ts'
import classes from './RingDrawing.module.css'

const CENTRE = 50
/**
 * The circles, the ticks and the spark are reckoned from this, but the football at the arc's head
 * has fixed numbers and must be moved by hand.
 */
const RADIUS = 46

interface RingDrawingProps {
  timer: ExternalTimer
  /** Seconds of the whole level. */
  length: number
  isDarkTheme: boolean
}

/** The ring round the time: how much of the level is left. The light screen draws a football inside it. */
export function RingDrawing({ timer, length, isDarkTheme }: RingDrawingProps) {
  // SVG ids hold for the whole document, so the gradient and the pattern carry this prefix; two
  // rings on one page would otherwise refer to each other's.
  const id = useId()
  return (
    <svg
      className={classes.drawing}
      viewBox="0 0 100 100"
      data-theme={isDarkTheme ? 'dark' : 'light'}
      aria-hidden
    >
      <radialGradient id={`${id}glow`}>
        <stop className={classes.glowCentre} />
        <stop className={classes.glowMiddle} offset="0.6" />
        <stop className={classes.glowEdge} offset="1" />
      </radialGradient>
      <pattern id={`${id}leather`} width="10" height="17.32" patternUnits="userSpaceOnUse">
        <path
          className={classes.seam}
          d="M5 0V2.89L0 5.77V11.55L5 14.43V17.32M5 2.89L10 5.77V11.55L5 14.43"
        />
      </pattern>
      <Circle r={RADIUS + 8} fill={`url(#${id}glow)`} />
      {!isDarkTheme && (
        <>
          <Circle r={RADIUS + 3} className={classes.ball} />
          <Circle r={RADIUS - 1} fill={`url(#${id}leather)`} opacity={0.5} />
        </>
      )}
      <Circle r={RADIUS + 3} className={classes.shade} />
      {[2.5, 1.2, 0.4, -0.4, -3].map((offset) => (
        <Circle key={offset} r={RADIUS + offset} className={classes.line} />
      ))}
      <RingTickMarks />
      <Circle r={RADIUS} className={classes.track} />
      <RunningArc timer={timer} length={length} isDarkTheme={isDarkTheme} />
    </svg>
  )
}

const Circle = (props: SVGProps<SVGCircleElement>) => <circle cx={CENTRE} cy={CENTRE} {...props} />

/** Like the minutes of a watch, whatever the level's length. */
const TICKS = Array.from({ length: 60 }, (_, index) => {
  // Fifteen is tested before five, since its multiples are multiples of five too: index 30 is
  // major, 10 medium, 7 minor.
  const size = index % 15 === 0 ? 'major' : index % 5 === 0 ? 'medium' : 'minor'
  // The radius at which the tick ends on the inside: 40.5 for a major one, 42.5 for a medium, 44.2
  // for a minor.
  return { index, size, inner: RADIUS - { major: 5.5, medium: 3.5, minor: 1.8 }[size] }
})

/**
 * Each tick is drawn upright at the top and then turned by 6 degrees for each index, so index 15
 * lands at 90 degrees, at three o'clock.
 */
const RingTickMarks = () =>
  TICKS.map(({ index, size, inner }) => (
    <line
      key={index}
      className={classes.tick}
      data-size={size}
      x1={CENTRE}
      x2={CENTRE}
      y1={CENTRE - inner}
      y2={CENTRE - RADIUS + 0.3}
      transform={`rotate(${index * 6} ${CENTRE} ${CENTRE})`}
    />
  ))

/** The arc is what is left; its beginning travels clockwise from the top. */
function RunningArc({ timer, length, isDarkTheme }: RingDrawingProps) {
  // Kept within 0 and 100, because the dash offset and the head's angle below are both reckoned
  // from it.
  const passed = useClock(timer, ({ currentTime }) =>
    Math.min(100, Math.max(0, percentPassed(length, currentTime))),
  )
  // With nothing left of the level, the head goes together with the arc.
  if (passed === 100) return null
  // A pathLength of 100 makes the dash units percentages. One dash of 100 is pushed forward by
  // what has passed: at 25 it covers 25 to 100, and the head is turned by 25 * 3.6 = 90 degrees to
  // its beginning.
  const arc = { r: RADIUS, pathLength: 100, strokeDasharray: 100, strokeDashoffset: -passed }
  return (
    <g className={classes.running}>
      <Circle className={classes.glowArc} {...arc} />
      <Circle className={classes.arc} {...arc} />
      <g className={classes.head} style={{ rotate: `${passed * 3.6}deg` }}>
        <RingProgressHead isDarkTheme={isDarkTheme} />
      </g>
    </g>
  )
}

/** Marks the end of the arc: a spark on the dark screen, a football on the light one. */
function RingProgressHead({ isDarkTheme }: { isDarkTheme: boolean }) {
  // 93.5 and 47.5 plus half the size of 5 give 96 and 50, the same point as the spark's below.
  if (!isDarkTheme) return <Football x={93.5} y={47.5} size={5} className={classes.rollingBall} />
  // The rightmost point of the ring, where the outline of an SVG circle begins, so head and arc
  // start from one place before they are turned.
  const place = { cx: CENTRE + RADIUS, cy: CENTRE }
  return (
    <g className={classes.dot}>
      <circle {...place} r="4" opacity="0.08" />
      <circle {...place} r="2.5" opacity="0.12" />
      <circle {...place} r="1.3" opacity="0.9" />
      <circle {...place} r="0.45" fill="white" opacity="0.85" />
    </g>
  )
}
