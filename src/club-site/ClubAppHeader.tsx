import { ActionIcon } from '@mantine/core'
import { LogOut, Settings } from 'lucide-react'
import { Link } from 'react-router'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { useAuth } from '@/core/session/session.tsx'
import { PhoneHeader } from '@/core/shell/PhoneHeader.tsx'
import { useSite } from '@/core/site/site.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'

/** Whose app it is, the way to the panel for those who run the club, and the way out. */
export function ClubAppHeader({ club, isStaff }: { club: ClubRecord; isStaff: boolean }) {
  const { hasScreen, HeaderBell } = useSite()
  const { signOut } = useAuth()
  return (
    <PhoneHeader
      picture={<ClubLogo club={club} size={40} />}
      title={club.name}
      line={
        <>
          <LiveDot /> Покер клуб
        </>
      }
    >
      <HeaderBell />
      {isStaff && hasScreen('/club-admin') && (
        <ActionIcon component={Link} to="/club-admin" aria-label="Панель управления">
          <Settings size={20} />
        </ActionIcon>
      )}
      <ActionIcon aria-label="Выйти" onClick={() => signOut()}>
        <LogOut size={20} />
      </ActionIcon>
    </PhoneHeader>
  )
}
