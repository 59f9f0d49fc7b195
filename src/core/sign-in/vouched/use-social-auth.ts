import { useEffect, useState } from 'react'
import { useWrite } from '../../writing/use-write.ts'
import { getClubIdFromUrl, setPendingClubId } from '../club-context.ts'
import { readNextPage } from '../next-page.ts'
import { signInWithProof, type Welcome } from './vouched-sign-in.ts'

/** What Telegram's login button hands over: the person, the moment and a signature of both. */
export interface TelegramUser {
  id: number
  first_name: string
  last_name?: string
  username?: string
  photo_url?: string
  auth_date: number
  hash: string
}

/** Signs in through Telegram, for the club whose site this is or that the visitor came from. */
export function useSocialAuth(ownClubId?: string) {
  const clubId = ownClubId ?? getClubIdFromUrl()
  const [clubContext, setClubContext] = useState<Welcome['club_context']>()

  useEffect(() => {
    if (clubId) setPendingClubId(clubId)
  }, [clubId])

  const [authenticateWithTelegram, loading] = useWrite(
    async (user: TelegramUser) => {
      const { club_context, player } = await signInWithProof(
        'telegram-auth',
        user,
        clubId,
        readNextPage(location.search),
      )
      setClubContext(club_context)
      return player?.name
    },
    { failed: 'Ошибка', done: (name) => ['Добро пожаловать!', name || 'Авторизация прошла успешно'] },
  )
  return { clubContext, loading, authenticateWithTelegram }
}
