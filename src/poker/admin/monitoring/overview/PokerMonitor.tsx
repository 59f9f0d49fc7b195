import { SimpleGrid } from '@mantine/core'
import { useServerHealth } from '../server/health.ts'
import { ActiveTables } from './ActiveTables.tsx'
import { LatestHands } from './LatestHands.tsx'
import { SeatedPlayers } from './SeatedPlayers.tsx'

/** Who plays where, and how the hands go. */
export default function PokerMonitor() {
  // The game server notes the state of its hands only while its health is asked for.
  useServerHealth()
  return (
    <SimpleGrid minColWidth="20rem">
      <ActiveTables />
      <SeatedPlayers />
      <LatestHands />
    </SimpleGrid>
  )
}
