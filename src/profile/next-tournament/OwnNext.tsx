import { type ComponentProps, lazy, Suspense } from 'react'
import { useAuth } from '@/core/session/session.tsx'

const NextTournament = lazy(() => import('./NextTournament.tsx'))

/** Where the signed-in player plays now and next; visitors don't fetch it. */
export function OwnNext(props: ComponentProps<typeof NextTournament>) {
  const { user } = useAuth()
  return (
    user && (
      <Suspense>
        <NextTournament {...props} />
      </Suspense>
    )
  )
}
