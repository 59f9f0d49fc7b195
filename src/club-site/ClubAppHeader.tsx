import { ActionIcon } from '@mantine/core'
import { Settings } from 'lucide-react'
import { Suspense } from 'react'
import { Link } from 'react-router'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { PhoneHeader } from '@/core/shell/PhoneHeader.tsx'
import { useSite } from '@/core/site/site.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'

/** Whose app it is, the way to the panel for those who run the club, and what is the player's own. */
export function ClubAppHeader({ club, isStaff }: { club: ClubRecord; isStaff: boolean }) {
  const { hasScreen, OwnTools } = useSite()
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
      {isStaff && hasScreen('/club-admin') && (
        <ActionIcon component={Link} to="/club-admin" aria-label="Панель управления">
          <Settings size={20} />
        </ActionIcon>
      )}
      <Suspense fallback={null}>
        <OwnTools />
      </Suspense>
    </PhoneHeader>
  )
}
