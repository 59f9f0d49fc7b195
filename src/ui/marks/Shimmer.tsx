import classes from './Shimmer.module.css'

/** Passes once over the first card of a list. */
export const Shimmer = () => <span className={classes.shimmer} aria-hidden />
