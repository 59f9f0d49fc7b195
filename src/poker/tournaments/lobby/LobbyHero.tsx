import { Badge } from '@mantine/core'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Poster } from '@/ui/pictures/Poster.tsx'
import classes from './Lobby.module.css'

const POKER_LOBBY_HERO_IMAGE = '/assets/poker-table-green.jpg'

export const LobbyHero = () => (
  <div className={classes.hero}>
    <Poster
      picture={POKER_LOBBY_HERO_IMAGE}
      top={
        <Badge color="live" leftSection={<LiveDot />}>
          Бесплатно
        </Badge>
      }
    >
      <h1>Satellite Tournaments</h1>
      <p>Выиграй билет на живой покерный турнир — участие бесплатное</p>
    </Poster>
  </div>
)
