import { useQuery } from '@tanstack/react-query'
import { callFunction } from '../backend/call-function.ts'

interface Bot {
  username: string | null
  /** The page that takes Telegram's place while a trial has no bot. */
  stand_in?: string
  /** There is neither a bot nor such a page, so nobody comes in by Telegram. */
  is_missing?: boolean
  /** The club has one of its own, whose token Telegram no longer takes. */
  is_own_refused?: boolean
}

export const BOT_KEY = ['bot']

/** The bot that lets people in and leads them to a club: its own, else the platform's. */
export const useBot = (clubId: string | null | undefined) =>
  useQuery({
    queryKey: [...BOT_KEY, clubId],
    queryFn: () => callFunction<Bot>('get-bot-info', { club_id: clubId }, { limitMs: 4000 }),
    staleTime: Number.POSITIVE_INFINITY,
    retry: 1,
    networkMode: 'always',
  })
