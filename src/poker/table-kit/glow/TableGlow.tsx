import { memo } from 'react'
import { optional } from '@/ui/feedback/optional.tsx'
import classes from './Glow.module.css'
import type { Layer } from './layers.ts'

/** From the lowest to the highest. */
const draw = (layers: readonly Layer[]) => (
  <div className={classes.glow} aria-hidden>
    {layers.map((layer, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the list of a glow is fixed
      <i key={index} style={layer} />
    ))}
  </div>
)

/** Each is a file of its own, so that only the chosen glow is loaded. */
const glow = (load: () => Promise<{ default: readonly Layer[] }>) =>
  optional(async () => {
    const { default: layers } = await load()
    return () => draw(layers)
  })

const GLOWS = new Map([
  ['cyberpunk', glow(() => import('./cyberpunk.ts'))],
  ['mafia', glow(() => import('./mafia.ts'))],
  ['western', glow(() => import('./western.ts'))],
  ['cosmic', glow(() => import('./cosmic.ts'))],
  ['vegas', glow(() => import('./vegas.ts'))],
  ['matrix', glow(() => import('./matrix.ts'))],
  ['elegant', glow(() => import('./elegant.ts'))],
])

/** What shines around the rail of a table: one of `TABLE_GLOW_STYLES`; any other has no light. */
export const TableGlow = memo(function TableGlow({ glowStyleId }: { glowStyleId: string }) {
  const Lights = GLOWS.get(glowStyleId)
  return Lights && <Lights />
})
