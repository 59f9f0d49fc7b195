import classes from './ShortenedName.module.css'

/** A name in one line. Where it is too long, its middle gives way: the number that tells two tournaments apart stands last. */
export function ShortenedName({ name }: { name: string }) {
  const last = name.lastIndexOf(' ')
  return (
    <span className={classes.name} title={name}>
      {last > 0 && <span>{name.slice(0, last)}</span>}
      <span>{name.slice(Math.max(last, 0))}</span>
    </span>
  )
}
