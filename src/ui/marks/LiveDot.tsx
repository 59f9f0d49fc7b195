import classes from './LiveDot.module.css'

/** Something is going on right now. */
export const LiveDot = () => <span className={classes.dot} aria-hidden />
