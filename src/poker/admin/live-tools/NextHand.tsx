import { Button } from '@mantine/core'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { useHandForHand } from './use-hand-for-hand.ts'

/** Hand for hand all tables wait for this button; it stands wherever a tournament is led. */
export function NextHand({ tournament }: { tournament: OnlineTournament }) {
  const { allTablesReady, startNextHand, loading } = useHandForHand(tournament)
  return (
    allTablesReady && (
      <Button loading={loading} onClick={startNextHand}>
        Начать раздачу
      </Button>
    )
  )
}
