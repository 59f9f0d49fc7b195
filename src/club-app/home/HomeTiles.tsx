import { UnstyledButton } from '@mantine/core'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { TabEntry } from '@/core/panel/tabs.ts'
import type { ClubAppTab } from '../tabs.ts'
import classes from './HomeTiles.module.css'
import { CLUB_HOME_TILES } from './tiles.ts'

interface HomeTilesProps {
  counts: { tournaments: number; players: number }
  openTab: OpenTab<TabEntry<ClubAppTab>>
}

export const HomeTiles = ({ counts, openTab }: HomeTilesProps) => (
  <nav className={classes.tiles} aria-label="Разделы клуба">
    {CLUB_HOME_TILES.map(({ label, line, tab, icon: Icon }) => (
      <UnstyledButton key={label} onClick={() => openTab.open(tab)}>
        <Icon size={22} aria-hidden />
        <b>{label}</b>
        <small>{line(counts)}</small>
      </UnstyledButton>
    ))}
  </nav>
)
