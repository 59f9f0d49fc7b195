import type { ComponentProps } from 'react'
import { CLUB_BOARD_SETTINGS } from './club-board.ts'
import { TableSeating } from './TableSeating.tsx'

/** The board of a club's director. */
export const ClubTableSeating = (props: Omit<ComponentProps<typeof TableSeating>, 'settings'>) => (
  <TableSeating {...props} settings={CLUB_BOARD_SETTINGS} />
)
