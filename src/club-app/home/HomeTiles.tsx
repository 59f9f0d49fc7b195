/*
 * Draws a list of tiles as navigation buttons. The page supplies the list and the counts, while
 * each tile brings its own text, icon and target tab.
 */
import { UnstyledButton } from '@mantine/core'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { TabEntry } from '@/core/panel/tabs.ts'
import type { ClubAppTab } from '../scope.ts'
import classes from './HomeTiles.module.css'
import type { Counts, Tile } from './tiles.ts'

/**
 * Exactly four tiles set the data-in-pairs attribute for the stylesheet; for any other number the
 * value is undefined and React leaves the attribute out.
 */
interface HomeTilesProps {
  /**
   * Labels serve as React keys and must differ within a list; the tab could not, as two tiles may
   * lead to the same one.
   */
  tiles: readonly Tile[]
  counts: Counts
  openTab: OpenTab<TabEntry<ClubAppTab>>
}

/** The ways into the club's other tabs, with what waits there. */
export const HomeTiles = ({ tiles, counts, openTab }: HomeTilesProps) => (
  <nav className={classes.tiles} data-in-pairs={tiles.length === 4 || undefined} aria-label="Разделы клуба">
    {tiles.map(({ label, line, tab, part, icon: Icon }) => (
      <UnstyledButton key={label} onClick={() => openTab.open(tab, part ? { part } : undefined)}>
        <Icon size={22} aria-hidden />
        <b>{label}</b>
        <small>{typeof line === 'string' ? line : line(counts)}</small>
      </UnstyledButton>
    ))}
  </nav>
)
