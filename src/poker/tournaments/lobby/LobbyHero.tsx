import { Badge } from '@mantine/core'
import type { ReactNode } from 'react'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { Poster } from '@/ui/Poster.tsx'
import classes from './Lobby.module.css'

const POKER_LOBBY_HERO_IMAGE = '/assets/poker-table-green.jpg'

interface LobbyHeroProps {
  /** Beside the first badge. */
  badge: string | false
  children?: ReactNode
}

export const LobbyHero = ({ badge, children }: LobbyHeroProps) => (
  <div className={classes.hero}>
    <Poster
      picture={POKER_LOBBY_HERO_IMAGE}
      top={
        <>
          <Badge color="live" variant="light" leftSection={<LiveDot />}>
            Бесплатно
          </Badge>
          {badge && <Badge variant="default">{badge}</Badge>}
        </>
      }
    >
      <h1>
        Satellite
        <br />
        Tournaments
      </h1>
      <p>Выиграй билет на живой покерный турнир — участие бесплатное</p>
      {children}
    </Poster>
  </div>
)
