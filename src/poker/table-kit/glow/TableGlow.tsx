import { lazy, memo, Suspense } from 'react'
import { DEFAULT_INSETS } from './layers.ts'

/** Only the chosen one is fetched. */
const GLOWS = new Map([
  ['cyberpunk', lazy(() => import('./TableGlowCyberpunk.tsx'))],
  ['mafia', lazy(() => import('./TableGlowMafia.tsx'))],
  ['western', lazy(() => import('./TableGlowWestern.tsx'))],
  ['cosmic', lazy(() => import('./TableGlowCosmic.tsx'))],
  ['vegas', lazy(() => import('./TableGlowVegas.tsx'))],
  ['matrix', lazy(() => import('./TableGlowMatrix.tsx'))],
  ['elegant', lazy(() => import('./TableGlowElegant.tsx'))],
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
    <Suspense>
      <Layers
        intensity={glowStyleId === 'cyberpunk' ? 0.7 : 0.8}
        tableInsets={wideMode ? WIDE_INSETS : DEFAULT_INSETS}
      />
    </Suspense>
  )
})
