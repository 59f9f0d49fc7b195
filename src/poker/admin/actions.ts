import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

/** Makes hands void that no living game server plays any more; answers how many there were. */
export const cleanupStuckHands = () => unwrap(backendClient.rpc('cleanup_stuck_poker_hands'))
