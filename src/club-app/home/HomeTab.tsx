import { useScreen } from '@/ui/use-screen.ts'
import type { ClubAppScope } from '../tabs.ts'
import { ClubDesktopHomeGrid } from './ClubDesktopHomeGrid.tsx'
import { PhoneHome } from './PhoneHome.tsx'

export default function HomeTab({ club, openTab }: ClubAppScope) {
  const isWide = useScreen('desktop')
  return isWide && club ? (
    <ClubDesktopHomeGrid club={club} openTab={openTab} />
  ) : (
    <PhoneHome club={club} openTab={openTab} />
  )
}
