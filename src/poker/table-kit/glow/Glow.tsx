import type { CSSProperties } from 'react'
import classes from './Glow.module.css'
import { DEFAULT_INSETS, type Layer, type TableInsets } from './layers.ts'

interface Props {
  /** From the lowest to the highest. */
  layers: readonly Layer[]
  tableInsets?: TableInsets
}

/** Lights around a table. Nothing in them ever changes, so they are painted once. */
export function Glow({ layers, tableInsets = DEFAULT_INSETS }: Props) {
  const { top, left, right, bottom } = tableInsets
  const frame = { '--top': `${top}%`, '--left': `${left}%`, '--right': `${right}%`, '--bottom': `${bottom}%` }
  return (
    <div className={classes.glow} style={frame as CSSProperties} aria-hidden>
      {layers.map((layer, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list of a glow is fixed
        <i key={index} style={layer} />
      ))}
    </div>
  )
}
