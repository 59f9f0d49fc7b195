import { ActionIcon } from '@mantine/core'
import { Settings, Spade } from 'lucide-react'
import { ClubMark } from '@/club/ClubMark.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { PhoneHeader } from '@/core/shell/phone/PhoneHeader.tsx'
import { useSite } from '@/core/site/site.ts'
import { useWaysOut } from '@/core/site/use-ways-out.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'

/** Whose app it is, the ways out of it, to the club's panel for those who run it, and what is the player's own. */
export function ClubAppHeader({ club, isStaff }: { club: ClubRecord; isStaff: boolean }) {
  const { OwnTools } = useSite()
  const { site, panel } = useWaysOut(club.id)
  return (
    <PhoneHeader
      picture={<ClubMark club={club} size={40} />}
      title={club.name}
      line={
        <>
          <LiveDot /> Покер клуб
        </>
      }
    >
      {isStaff && (
        <ActionIcon component="a" href={panel} aria-label="Панель управления">
          <Settings size={20} />
        </ActionIcon>
      )}
      <ActionIcon component="a" href={site.address} aria-label={site.label} title={site.label}>
        <Spade size={20} />
      </ActionIcon>
      <OwnTools />
    </PhoneHeader>
  )
}
