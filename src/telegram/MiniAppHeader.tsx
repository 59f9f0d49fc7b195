/*
 * Draws the top of the mini app: the picture and name of the open club or of the platform, a press
 * on which leads to the choice of a club. Below the name stands a link to club management for
 * staff, and at the right the caller's children, the home screen button and the bell for clan
 * invitations. The address of the open page feeds the bell's link, so that the link keeps the
 * club.
 */
import { ActionIcon, Anchor } from '@mantine/core'
import { ChevronsUpDown, HousePlus } from 'lucide-react'
import { type ReactNode, useEffect, useState } from 'react'
import { Link, useLocation } from 'react-router'
import { ClubMark } from '@/club/ClubMark.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { useStaffClubs } from '@/core/session/own-clubs.ts'
import { PhoneHeader } from '@/core/shell/phone/PhoneHeader.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import { CLUB_CHOICE, findInMiniApp } from './addresses.ts'
import { useOpenPlace } from './use-web-view.ts'
import { addToHomeScreen, askForHomeScreen } from './web-app.ts'

const ClanInvitationsBell = optional(
  async () => (await import('@/club/ClanInvitationsBell.tsx')).ClanInvitationsBell,
)

interface MiniAppHeaderProps {
  club: ClubRecord | null
  /** Before the buttons at the right. */
  children?: ReactNode
}

/** Whose mini app is open, and the way to another club's. */
export function MiniAppHeader({ club, children }: MiniAppHeaderProps) {
  const openPlace = useOpenPlace()
  const clubs = useStaffClubs()
  const { search } = useLocation()
  // The origin is there because URL refuses a bare path. With `?club=X` open this gives
  // `/telegram?part=clan&club=X&tab=profile`; without a club that part is missing.
  const profile = findInMiniApp(new URL('/profile?part=clan', location.origin), search) ?? undefined
  const [mayAdd, setMayAdd] = useState(false)
  // Asked once per mount. The button stays hidden until the answer arrives through setMayAdd.
  useEffect(() => askForHomeScreen(setMayAdd), [])
  // With a club open, only that club can match; in the app for all clubs the first one in the list
  // does. If nothing matches, plain text replaces the link.
  const run = clubs.find(({ id }) => !club || id === club.id)
  return (
    <PhoneHeader
      picture={club ? <ClubMark club={club} size={40} /> : <BrandMark size={40} />}
      title={
        <PressArea onClick={() => openPlace(CLUB_CHOICE)}>
          {club?.name ?? platformName()} <ChevronsUpDown size={14} aria-label="Выбрать клуб" />
        </PressArea>
      }
      line={
        <>
          <LiveDot />{' '}
          {run ? (
            <Anchor component={Link} to={`/club-admin?club=${run.id}`} inherit>
              Управление клубом
            </Anchor>
          ) : (
            'Покер клуб'
          )}
        </>
      }
    >
      {children}
      {mayAdd && (
        <ActionIcon
          aria-label="Добавить на главный экран"
          onClick={() =>
            addToHomeScreen(() => {
              setMayAdd(false)
              toast.success('Приложение добавлено на главный экран!')
            })
          }
        >
          <HousePlus size={20} />
        </ActionIcon>
      )}
      <ClanInvitationsBell profile={profile} />
    </PhoneHeader>
  )
}
