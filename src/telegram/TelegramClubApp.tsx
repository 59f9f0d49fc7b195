import { useEffect } from 'react'
import { Navigate, useLocation } from 'react-router'
import { isUuid } from '@/core/sign-in/club-context.ts'
import { CLUB_OF_MINI_APP } from './addresses.ts'
import TelegramMiniApp from './TelegramMiniApp.tsx'

/** What a club's bot opens. The device remembers the club, for a link that leaves it out. */
export default function TelegramClubApp() {
  const { search, hash } = useLocation()
  const named = new URLSearchParams(search).get('club')
  useEffect(() => {
    if (isUuid(named)) localStorage.setItem(CLUB_OF_MINI_APP, named)
  }, [named])
  const remembered = localStorage.getItem(CLUB_OF_MINI_APP)
  if (!named && isUuid(remembered)) return <Navigate to={{ search: `?club=${remembered}`, hash }} replace />
  return <TelegramMiniApp isClubMode />
}
