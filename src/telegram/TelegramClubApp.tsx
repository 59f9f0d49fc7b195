import { useEffect } from 'react'
import { Navigate, useLocation } from 'react-router'
import { isUuid } from '@/core/is-uuid.ts'
import { useAuth } from '@/core/session/session.tsx'
import { CLUB_OF_MINI_APP } from './addresses.ts'
import TelegramMiniApp from './TelegramMiniApp.tsx'
import { isInTelegram } from './web-app.ts'

/** What a club's bot opens. The device remembers the club, for a link that leaves it out. */
export default function TelegramClubApp() {
  const { search, hash } = useLocation()
  const { user, loading } = useAuth()
  const named = new URLSearchParams(search).get('club')
  useEffect(() => {
    if (isUuid(named)) localStorage.setItem(CLUB_OF_MINI_APP, named)
  }, [named])
  // The address also stands on paper and in posts: in a browser the club's own page lets people in.
  if (isUuid(named) && !isInTelegram && !user && !loading) return <Navigate to={`/club/${named}`} replace />
  const remembered = localStorage.getItem(CLUB_OF_MINI_APP)
  if (!named && isUuid(remembered)) return <Navigate to={{ search: `?club=${remembered}`, hash }} replace />
  return <TelegramMiniApp isClubMode />
}
