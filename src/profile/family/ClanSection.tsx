import { useClanSystem } from '@/player/family/use-clan-system.ts'
import type { PlayerStatus } from '@/player/ranks/player-statuses.ts'
import { CreateFamily } from './CreateFamily.tsx'
import { FamilyCard } from './FamilyCard.tsx'
import { InvitationsCard } from './InvitationsCard.tsx'

/** Ranks that may found a family. */
const FOUNDERS = ['don', 'patriarch']

/** The player's family; without one, who would have him in theirs, or how he founds his own. */
export default function ClanSection({ rank }: { rank: PlayerStatus }) {
  const system = useClanSystem()
  if (system.myClan) return <FamilyCard system={system} clan={system.myClan} />
  if (system.pendingInvitations.length) return <InvitationsCard system={system} />
  return FOUNDERS.includes(rank.id) ? <CreateFamily system={system} /> : null
}
