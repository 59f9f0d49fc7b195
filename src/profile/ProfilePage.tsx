import { useNavigate } from 'react-router'
import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { PAGE_BLOCKS } from './blocks/tables.ts'
import { OwnProfile } from './OwnProfile.tsx'

const HEAD = { pageSlug: 'profile', defaultTitle: `Мой профиль | ${platformName()}` }

/** The signed-in person over all clubs. */
export default function ProfilePage() {
  const { hasScreen } = useSite()
  const navigate = useNavigate()
  return (
    <OwnProfile
      blocks={PAGE_BLOCKS}
      head={HEAD}
      onFindTournament={hasScreen('/tournaments') ? () => navigate('/tournaments') : undefined}
    />
  )
}
