/*
 * Renders TableSeating with the club's settings, which come after the spread and are barred from
 * the props, so callers can't replace them.
 */
import type { ComponentProps } from 'react'
import { CLUB_BOARD_SETTINGS } from './club-board.ts'
import { TableSeating } from './TableSeating.tsx'

/** The board of a club's director. */
export default function ClubTableSeating(props: Omit<ComponentProps<typeof TableSeating>, 'settings'>) {
  return <TableSeating {...props} settings={CLUB_BOARD_SETTINGS} />
}
