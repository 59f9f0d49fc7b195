import { Button } from '@mantine/core'
import { hearClubs } from '@/player/clubs.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

/** Clubs that he hasn't joined have entered a player. A press shows who they are, and where he plays. */
export const UnheardClubs = ({ clubIds }: { clubIds: readonly string[] }) =>
  clubIds.length > 0 && (
    <Card
      tone="accent"
      title={clubIds.length > 1 ? 'Клубы записали вас на турниры' : 'Клуб записал вас на турнир'}
      caption="Вы туда не вступали"
      actions={<Button onClick={() => hearClubs(clubIds)}>Посмотреть</Button>}
    />
  )
