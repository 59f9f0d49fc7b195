import type { CSSProperties } from 'react'
import classes from './Chips.module.css'
import { chipPicture, stackHeight } from './chip-picture.ts'
import { getChipColorByBB, type Stack } from './chips.ts'

interface ChipStackProps extends Partial<Stack> {
  /** Chooses the colour where none is given. */
  bbValue?: number
  /** How wide, in units of the table. */
  size?: number
}

/** Up to four chips upon each other. */
export function ChipStack({
  bbValue = 0,
  colour = getChipColorByBB(bbValue),
  count = 2,
  size = 24,
}: ChipStackProps) {
  const chips = Math.min(4, Math.max(1, count))
  const places = Array.from({ length: chips }, (_, index) => `0 ${(100 * index) / Math.max(1, chips - 1)}%`)
  const style = {
    '--size': size,
    aspectRatio: 1 / stackHeight(chips),
    backgroundImage: places.map(() => `url("${chipPicture(colour)}")`).join(),
    backgroundPosition: places.join(),
  }
  return <span className={classes.stack} style={style as CSSProperties} />
}
