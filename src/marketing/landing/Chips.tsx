import classes from './Chips.module.css'

/** A few words each, side by side. */
export const Chips = ({ texts }: { texts: readonly string[] }) => (
  <ul className={classes.chips}>
    {texts.map((text) => (
      <li key={text}>{text}</li>
    ))}
  </ul>
)
