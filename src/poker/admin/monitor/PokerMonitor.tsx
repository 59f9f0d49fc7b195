import { SimpleGrid } from '@mantine/core'
import { useServerHealth } from '../health.ts'
import { ActiveTables } from './ActiveTables.tsx'
import { LatestHands } from './LatestHands.tsx'
import { SeatedPlayers } from './SeatedPlayers.tsx'

/** Who plays where, and how the hands go. */
export default function PokerMonitor() {
  // While somebody watches, the game server tells how far each hand has come.
  useServerHealth()
  return (
    <SimpleGrid minColWidth="20rem">
      <ActiveTables />
      <SeatedPlayers />
      <LatestHands />
    </SimpleGrid>
  )
}
