/*
 * Scatters ten balls once and leaves their motion to the stylesheet.
 */
import { type CSSProperties, useState } from 'react'
import classes from './FloatingFootballs.module.css'
import { Football } from './Football.tsx'
import { scatter } from './scatter.ts'

/** Footballs floating behind the clock of a break, on the light screen. */
export function FloatingFootballs() {
  // Drawn in the initializer, so the balls keep their places over later renders. The chance also
  // sets the angle: 0.25 becomes 90deg.
  const [balls] = useState(() => scatter(10, { size: [1.1, 2.5], cycle: [10, 18], late: 4 }, Math.random))
  return (
    <div className={classes.decor} aria-hidden>
      {balls.map(({ key, chance, size, place, cycle }) => (
        <Football
          key={key}
          size={size}
          className={classes.ball}
          style={{ ...place, ...cycle, '--angle': `${chance * 360}deg` } as CSSProperties}
        />
      ))}
    </div>
  )
}
