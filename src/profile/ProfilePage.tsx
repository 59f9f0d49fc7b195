/*
 * Puts the shared `OwnProfile` on a route of its own, and offers the way to the tournaments only
 * where this site has that screen.
 */
import { useNavigate } from 'react-router'
import { siteName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { PAGE_BLOCKS } from './blocks/tables.ts'
import { OwnProfile } from './OwnProfile.tsx'

/**
 * Built once when the module loads, so `siteName()` has to answer by then.
 */
const HEAD = { pageSlug: 'profile', defaultTitle: `Мой профиль | ${siteName()}` }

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
