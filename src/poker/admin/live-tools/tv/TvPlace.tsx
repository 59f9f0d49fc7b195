import classes from './TvPlace.module.css'

/** Gold, silver and bronze for the first three. */
export const TvPlace = ({ place }: { place: number | null }) => (
  <b className={classes.place} data-place={place && place <= 3 ? place : undefined}>
    {place}
  </b>
)
