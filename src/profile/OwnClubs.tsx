/*
 * Lists the clubs of the signed-in person, each row leading to the club's page or to its
 * management, depending on his role. Membership comes from `useOwnClubs` and the figures from
 * `useClubsOfPlayer`; the two are matched by club id, and a row works without figures. A plain
 * member can also leave through the row's menu.
 */
import { Menu } from '@mantine/core'
import { LogOut } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { findClubPage } from '@/club/club-address.ts'
import { hasClubRole } from '@/core/session/club-role.ts'
import { type OwnClub, useOwnClubs } from '@/core/session/own-clubs.ts'
import { type Site, useSite } from '@/core/site/site.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { isRatedIn, useClubsOfPlayer } from '@/player/clubs.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useLeaveClub } from './actions.ts'
import { describeFigures } from './public/PlayerClubs.tsx'

/** Who runs the club goes to work there, everybody else to its page. */
function leadTo(site: Site, club: OwnClub) {
  // This check alone decides between the two destinations.
  if (!hasClubRole(club.role, 'vovivudu'))
    return { caption: 'Страница клуба', to: findClubPage(site, club, location) }
  const panel = `/club-admin?club=${club.id}`
  // A site without the management screen can't route to it, so the link becomes a full address on
  // the platform; elsewhere the plain path is enough.
  const isElsewhere = !site.hasScreen('/club-admin')
  return {
    caption: 'Управление клубом',
    to: isElsewhere ? getSiteAddress('platform', panel, location) : panel,
    isElsewhere,
  }
}

/** The clubs of the signed-in person, with his figures there; nothing while he has none. */
export function OwnClubs({ playerId }: { playerId: string }) {
  const site = useSite()
  const { data: clubs = [] } = useOwnClubs()
  const { data: known = [] } = useClubsOfPlayer(playerId)
  const leave = useLeaveClub(playerId)
  if (!clubs.length) return null
  return (
    <Card title={clubs.length > 1 ? 'Мои клубы' : 'Мой клуб'}>
      <StillRowList rows={clubs}>
        {(club, hasLeft) => {
          // What is left in `way` is the link itself, spread onto the row below: `to`, and for
          // management also `isElsewhere`.
          const { caption, ...way } = leadTo(site, club)
          // Undefined while the second query loads, or when he has no rating in this club.
          const rated = known.find((one) => one.id === club.id && isRatedIn(one))
          // A member sees the figures, or the caption of the link if there are none. Any other
          // role keeps that caption in front, so that it's plain that the row leads to management.
          const figures = rated && describeFigures(rated)
          return (
            <Row
              key={club.id}
              hasLeft={hasLeft}
              leading={<ClubLogo club={club} />}
              title={club.name}
              caption={
                club.role === 'member' ? (figures ?? caption) : [caption, figures].filter(Boolean).join(' · ')
              }
              actions={
                club.role === 'member' && (
                  <RowMenu name={club.name}>
                    <Menu.Item leftSection={<LogOut size={18} />} onClick={() => leave(club)}>
                      Выйти из клуба
                    </Menu.Item>
                  </RowMenu>
                )
              }
              {...way}
            />
          )
        }}
      </StillRowList>
    </Card>
  )
}
