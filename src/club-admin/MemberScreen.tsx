/*
 * Tells a signed-in member that he can't manage this club, and offers the ways on.
 * `ClubAdminRoute` shows it when a club was found but `isVovivudu` is not set. `onCreate` puts
 * `found` into the address, upon which the gate replaces this screen with the founding page, whose
 * back button returns here.
 */
import { Button } from '@mantine/core'
import { Building2 } from 'lucide-react'
import { Link } from 'react-router'
import { findClubPage } from '@/club/club-address.ts'
import RoleOffers, { UnconfirmedAddress } from '@/club/RoleOffers.tsx'
import { useLeave } from '@/core/session/use-leave.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useSite } from '@/core/site/site.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import type { Club } from './club-context.tsx'

/** For members of a club who don't run it. */
export function MemberScreen({ club, onCreate }: { club: Club; onCreate: () => void }) {
  // Depends on the site and the present location as well as the club, so the link is worked out
  // here and not written out like the two below it.
  const clubPage = findClubPage(useSite(), club, location)
  const leave = useLeave()
  return (
    <PublicPage width="list">
      <EmptyState
        level={1}
        icon={Building2}
        title="Панель управления"
        text={
          <>
            Вы являетесь участником клуба <strong>{club.name}</strong>, но у вас нет прав управления.
          </>
        }
      >
        <RoleOffers />
        <UnconfirmedAddress />
        <Button onClick={onCreate}>Создать свой клуб</Button>
        <Button variant="default" component={Link} to={clubPage}>
          Перейти на страницу клуба
        </Button>
        <Button variant="default" component={Link} to="/profile">
          Мой профиль
        </Button>
        <Button variant="default" component={Link} to="/">
          На главную
        </Button>
        <Button variant="subtle" color="danger" onClick={leave}>
          Выйти из аккаунта
        </Button>
      </EmptyState>
    </PublicPage>
  )
}
