import { Button } from '@mantine/core'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { useHandForHand } from './use-hand-for-hand.ts'

/** In hand-for-hand play the next hand begins with this button, once all tables are ready. */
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
