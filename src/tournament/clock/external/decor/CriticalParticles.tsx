/*
 * Shows sparks while the urgency is red or critical, and nothing otherwise.
 */
import type { CSSProperties } from 'react'
import { useClock } from '../../use-clock.ts'
import { urgencyOf } from '../appearance.ts'
import type { ExternalTimer } from '../external-timer.ts'
import classes from './CriticalParticles.module.css'

/**
 * Each number reaches the stylesheet as --index, to tell the sparks apart.
 */
const PARTICLES = [0, 1, 2, 3, 4, 5, 6, 7]

/** Sparks out of the ring during the last half minute. */
export function CriticalParticles({ timer }: { timer: ExternalTimer }) {
  // Begins at 30 seconds; at 31 the urgency is still late.
  const isActive = useClock(timer, ({ currentTime }) => ['red', 'critical'].includes(urgencyOf(currentTime)))
  if (!isActive) return null
  return (
    <div className={classes.particles} aria-hidden>
      {PARTICLES.map((index) => (
        <i key={index} style={{ '--index': index } as CSSProperties} />
      ))}
    </div>
  )
}
