/*
 * Draws the poster at the top of the lobby, with badges that tell what awaits the player. Whether
 * onLists is given decides the rest: with it come the ticket badge and a button that leads down to
 * the lists, without it the number of tournaments listed. Counts of zero are left out rather than
 * shown.
 */
import { Badge, Button, Group } from '@mantine/core'
import { ArrowDown } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Poster } from '@/ui/pictures/Poster.tsx'
import { counted, TOURNAMENTS } from '@/ui/text/format.ts'
import classes from './Lobby.module.css'
import type { Satellites } from './satellites/use-satellites.ts'

const POKER_LOBBY_HERO_IMAGE = '/assets/poker-table-green.jpg'
/**
 * The three Russian forms, in the order one, few, many: 1 билет, 2 билета, 5 билетов. Verb and
 * adjective change along with the noun, so the phrases below are kept whole.
 */
const TICKETS = ['билет', 'билета', 'билетов'] as const
const OPEN = ['турнир доступен', 'турнира доступно', 'турниров доступно'] as const

interface LobbyHeroProps {
  /** Empty for a visitor. */
  playerId: string
  /**
   * The badge counts the whole list that was read, the button the open ones alone, so the two
   * numbers can differ.
   */
  satellites: Satellites
  /** Leads to the lists, where they begin further down. */
  onLists?: () => void
}

/**
 * The caller omits onLists on a wide screen, which makes it the switch between the two layouts as
 * well as the handler.
 */
export function LobbyHero({ playerId, satellites: { query, open }, onLists }: LobbyHeroProps) {
  const tickets = countActiveTickets(useTournamentTickets(playerId).data, useNow())
  // Zero until the list is read, which also keeps the badge hidden while it loads or if it fails.
  const listed = query.data?.length ?? 0
  return (
    <div className={classes.hero}>
      <Poster
        picture={POKER_LOBBY_HERO_IMAGE}
        top={
          <>
            <Group gap="xs">
              <Badge color="live" leftSection={<LiveDot />}>
                Бесплатно
              </Badge>
              {!onLists && listed > 0 && <Badge variant="default">{counted(listed, TOURNAMENTS)}</Badge>}
              {onLists && tickets > 0 && <Badge variant="default">{counted(tickets, TICKETS)}</Badge>}
            </Group>
            {onLists && open.length > 0 && (
              <Button
                size="compact-sm"
                variant="default"
                rightSection={<ArrowDown size={14} aria-hidden />}
                onClick={onLists}
              >
                {counted(open.length, OPEN)}
              </Button>
            )}
          </>
        }
      >
        <h1>Satellite Tournaments</h1>
        <p>Выиграй билет на живой покерный турнир — участие бесплатное</p>
      </Poster>
    </div>
  )
}
