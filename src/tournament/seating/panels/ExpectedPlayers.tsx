/*
 * Wraps the list of registered players with a default caption, an empty text and a badge of taken
 * places.
 */
import { Badge } from '@mantine/core'
import type { ComponentProps } from 'react'
import { RegisteredPlayers } from './RegisteredPlayers.tsx'

/** Who is expected in the hall, beside how many there is room for. */
export function ExpectedPlayers({ panel, children, ...list }: ComponentProps<typeof RegisteredPlayers>) {
  // Waiting and playing both take a place: 12 and 8 of 30 read "20 / 30". A limit of null or 0
  // shows ∞. The spread follows the defaults, so callers can override them.
  const { lists, tournament } = panel
  return (
    <RegisteredPlayers
      panel={panel}
      caption="Подтвердите участие игроков когда они придут на турнир"
      emptyText="Все зарегистрированные игроки подтверждены"
      {...list}
    >
      <Badge size="lg" variant="default">
        {lists.registered.length + lists.playing.length} / {tournament.max_players || '∞'}
      </Badge>
      {children}
    </RegisteredPlayers>
  )
}
