import classes from './RowTick.module.css'
import { type Selection, tickOther } from './selection.ts'

interface RowTickProps {
  id: string
  isTicked: boolean | undefined
  onTick: Selection[1]
}

/** The check box of one row. The browser's own, since a table draws a hundred at once. */
export const RowTick = ({ id, isTicked = false, onTick }: RowTickProps) => (
  <label className={classes.tick}>
    <input
      type="checkbox"
      aria-label="Выбрать строку"
      checked={isTicked}
      onChange={() => onTick((before) => tickOther(before, id))}
    />
  </label>
)
