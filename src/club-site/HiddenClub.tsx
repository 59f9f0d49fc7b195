import { Button } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { EyeOff } from 'lucide-react'
import { useEffect } from 'react'
import { Link } from 'react-router'
import type { ClubRecord } from '@/club/club.ts'
import { getClubPageAddress } from '@/club/club-address.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { portalName } from '@/core/site/platform-name.ts'
import { unwrap } from '@/core/writing/write.ts'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'

/** The same page at the club's own address, with the tab or the tournament that a link names. */
function findOwnPage(club: ClubRecord) {
  const page = new URL(getClubPageAddress(club, location))
  for (const [name, value] of new URLSearchParams(location.search))
    if (name !== 'mode') page.searchParams.set(name, value)
  return page.href
}

/** On the portal a hidden club is closed; its own people go on to where it is open. */
export default function HiddenClub({ club }: { club: ClubRecord }) {
  const { user, loading } = useAuth()
  const { data: role, isLoading } = useQuery({
    queryKey: ['hidden-club', club.id, user?.id],
    queryFn: () =>
      unwrap(backendClient.rpc('get_club_role', { p_user_id: user?.id ?? '', p_clan_id: club.id })),
    enabled: Boolean(user),
  })
  useEffect(() => {
    if (role) location.replace(findOwnPage(club))
  }, [role, club])

  if (loading || isLoading || role) return <WaitingState text={role ? club.name : undefined} full />
  return (
    <EmptyState
      icon={EyeOff}
      title="Клуб не опубликован"
      text={`Этот клуб пока не доступен в каталоге ${portalName()}. Возможно, владелец ещё не подключил публикацию.`}
      full
    >
      <Button component={Link} to="/" variant="default">
        Вернуться в каталог
      </Button>
    </EmptyState>
  )
}
