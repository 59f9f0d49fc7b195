import { memo } from 'react'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import { AmbientFeltLighting } from '../glow/AmbientFeltLighting.tsx'
import { TableGlow } from '../glow/TableGlow.tsx'
import { usePokerPreferences } from '../preferences.ts'
import classes from './TableFelt.module.css'

interface TableFeltProps {
  themeColor: string
  /** In an upright box the table leaves less room at its sides. */
  wideMode: boolean
}

/** The table itself. Nothing in it moves, so it is painted once. */
export const TableFelt = memo(function TableFelt({ themeColor, wideMode }: TableFeltProps) {
  const { tableGlowStyle } = usePokerPreferences().preferences
  return (
    <div
      className={classes.table}
      style={{ '--felt': themeColor } as React.CSSProperties}
      data-wide={wideMode || undefined}
      aria-hidden
    >
      <AmbientFeltLighting />
      <div className={classes.halo} />
      <div className={classes.rail} />
      <div className={classes.padding} />
      <div className={classes.ring} />
      <div className={classes.felt}>
        <img src={BRAND_LOGO} alt="" draggable={false} />
        <span>Poker</span>
      </div>
      <div className={classes.edge} />
      <div className={classes.light} />
      <TableGlow glowStyleId={tableGlowStyle} />
    </div>
  )
})
