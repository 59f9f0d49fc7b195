import { useClanSystem } from '@/player/family/use-clan-system.ts'
import { CreateFamily } from './CreateFamily.tsx'
import { FamilyCard } from './FamilyCard.tsx'
import { InvitationsCard } from './InvitationsCard.tsx'

/** The player's family; without one, who would have him in theirs, or how he founds his own. */
export default function ClanSection() {
  const system = useClanSystem()
  if (system.myClan) return <FamilyCard system={system} clan={system.myClan} />
  if (system.pendingInvitations.length) return <InvitationsCard system={system} />
  return system.isDon ? <CreateFamily system={system} /> : null
}
