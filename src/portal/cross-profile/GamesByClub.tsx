/*
 * Draws one bar per club, measured against the club with the most games rather than against the
 * total.
 */
import { Progress, Text } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, GAMES } from '@/ui/text/format.ts'
import { isColour } from '@/ui/theme/colour.ts'
import type { PersonOverClubs } from './queries.ts'

/** Where he plays most. */
export function GamesByClub({ clubs }: Pick<PersonOverClubs, 'clubs'>) {
  // With 30 and 15 games the bars fill to 100 and 50. The floor of 1 avoids dividing by zero when
  // no club has games: 0 / 1 leaves the bars empty.
  const most = Math.max(1, ...clubs.map(({ games_played }) => games_played))
  return (
    <Card level={2} title="По клубам">
      {clubs.map(({ id, name, games_played, primary_color }) => (
        <div key={id}>
          <Text size="sm" display="flex" style={{ justifyContent: 'space-between' }}>
            <span>{name}</span>
            <b className="figures">{counted(games_played, GAMES)}</b>
          </Text>
          <Progress
            value={(100 * games_played) / most}
            size="sm"
            color={isColour(primary_color) ? primary_color : 'accent'}
            aria-hidden
          />
        </div>
      ))}
    </Card>
  )
}
