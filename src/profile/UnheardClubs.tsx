import { Button } from '@mantine/core'
import { hearClubs } from '@/player/clubs.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

interface UnheardClubsProps {
  /** They have entered him. */
  clubIds: readonly string[]
  /** They only have games or a rating of his. */
  ratingIds?: readonly string[]
}

/** Clubs that he hasn't joined know a player. A press shows who they are, and where he plays. */
export function UnheardClubs({ clubIds, ratingIds = [] }: UnheardClubsProps) {
  // Whoever has left a club hears of a seat there all the same.
  const [one, several, caption] = clubIds.length
    ? ['Клуб записал вас на турнир', 'Клубы записали вас на турниры', 'Вы там не состоите']
    : ['Клуб ведёт ваш рейтинг', 'Клубы ведут ваш рейтинг', 'Вы туда не вступали']
  const count = clubIds.length || ratingIds.length
  return (
    count > 0 && (
      <Card
        tone="accent"
        title={count > 1 ? several : one}
        caption={caption}
        actions={<Button onClick={() => hearClubs([...clubIds, ...ratingIds])}>Посмотреть</Button>}
      />
    )
  )
}
