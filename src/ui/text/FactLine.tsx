import classes from './FactLine.module.css'

/** Facts with dots between them. They stay whole, and no dot stands alone where the line breaks. */
export const FactLine = ({ facts }: { facts: readonly (string | false | null | undefined)[] }) => (
  <span className={classes.line}>{facts.map((fact) => fact && <span key={fact}>{fact}</span>)}</span>
)
