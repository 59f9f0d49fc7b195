import { APP_BLOCKS } from '@/profile/blocks/tables.ts'
import { OwnProfile } from '@/profile/OwnProfile.tsx'
import type { ClubAppScope } from './scope.ts'

/** The player himself, as the club knows him. */
export default function ProfileTab({ club, openTab }: ClubAppScope) {
  return (
    <OwnProfile blocks={APP_BLOCKS} clubId={club?.id} onFindTournament={() => openTab.open('tournaments')} />
  )
}
