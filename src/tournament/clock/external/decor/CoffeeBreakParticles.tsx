/*
 * Scatters icons at random over the screen and sets five puffs of steam in a row around its
 * middle.
 */
import { Clock, Coffee } from 'lucide-react'
import { useState } from 'react'
import classes from './CoffeeBreakParticles.module.css'
import { scatter } from './scatter.ts'

/**
 * Repeats serve as weights: a chance of 0.9 gives index 5, the clock, and anything below 5/6 gives
 * a cup.
 */
const ICONS = [Coffee, Coffee, Coffee, Coffee, Coffee, Clock]
const PUFFS = [0, 1, 2, 3, 4]

/** Cups and steam behind the clock of a break. */
export function CoffeeBreakParticles() {
  // Kept in state so that a new render does not throw the cups to other places.
  const [cups] = useState(() => scatter(15, { size: [1, 2.5], cycle: [8, 20], late: 5 }, Math.random))
  return (
    <div className={classes.decor} aria-hidden>
      {cups.map(({ key, chance, size, place, cycle }) => {
        const Icon = ICONS[Math.floor(chance * ICONS.length)] ?? Coffee
        return (
          <Icon
            key={key}
            size={size}
            className={classes.cup}
            style={{ ...place, ...cycle, opacity: 0.15 + 0.25 * chance }}
          />
        )
      })}
      {PUFFS.map((index) => (
        <i
          key={index}
          className={classes.puff}
          style={{
            left: `calc(50% + ${(index - 2) * 1.25}rem)`,
            animationDuration: `${3 + 0.5 * index}s`,
            animationDelay: `${0.3 * index}s`,
          }}
        />
      ))}
    </div>
  )
}
