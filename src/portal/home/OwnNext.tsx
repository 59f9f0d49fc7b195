import { Suspense } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { HeldRoom, roomOf } from '@/profile/next-tournament/HeldRoom.tsx'

const NextTournament = lazyPart(() => import('@/profile/next-tournament/NextTournament.tsx'))

/** Where the signed-in player plays now and next; visitors don't fetch it. */
export function OwnNext() {
  const { user } = useAuth()
  return (
    user && (
      <Suspense fallback={<HeldRoom name={roomOf()} isWaiting />}>
        <NextTournament />
      </Suspense>
    )
  )
}
