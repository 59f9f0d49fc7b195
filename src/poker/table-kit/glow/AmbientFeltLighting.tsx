import classes from './Glow.module.css'

/** The lamp over the table and the dusk around it. */
export const AmbientFeltLighting = () => <div className={classes.light} aria-hidden />
