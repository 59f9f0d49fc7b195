import { memo } from 'react'
import { DEFAULT_INSETS, type GlowProps } from './layers.ts'
import { TableGlowCosmic } from './TableGlowCosmic.tsx'
import { TableGlowCyberpunk } from './TableGlowCyberpunk.tsx'
import { TableGlowElegant } from './TableGlowElegant.tsx'
import { TableGlowMafia } from './TableGlowMafia.tsx'
import { TableGlowMatrix } from './TableGlowMatrix.tsx'
import { TableGlowVegas } from './TableGlowVegas.tsx'
import { TableGlowWestern } from './TableGlowWestern.tsx'

const GLOWS = new Map<string, (props: GlowProps) => React.ReactNode>([
  ['cyberpunk', TableGlowCyberpunk],
  ['mafia', TableGlowMafia],
  ['western', TableGlowWestern],
  ['cosmic', TableGlowCosmic],
  ['vegas', TableGlowVegas],
  ['matrix', TableGlowMatrix],
  ['elegant', TableGlowElegant],
])

const WIDE_INSETS = { ...DEFAULT_INSETS, left: 10, right: 10 }

interface TableGlowProps {
  /** One of `TABLE_GLOW_STYLES`; any other has no light. */
  glowStyleId: string
  wideMode?: boolean
}

/** What shines around the rail of a table; it fills the table's box. */
export const TableGlow = memo(function TableGlow({ glowStyleId, wideMode = false }: TableGlowProps) {
  const Layers = GLOWS.get(glowStyleId)
  if (!Layers) return null
  return (
    <Layers
      intensity={glowStyleId === 'cyberpunk' ? 0.7 : 0.8}
      tableInsets={wideMode ? WIDE_INSETS : DEFAULT_INSETS}
    />
  )
})
