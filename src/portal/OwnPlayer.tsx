import { type ReactNode, Suspense } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import classes from './OwnPlayer.module.css'

const OwnPlayerCard = lazyPart(() => import('@/profile/OwnPlayerCard.tsx'))

/** Who is looking, once he has signed in; visitors don't fetch it. */
export function OwnPlayer({ children = <OwnPlayerCard /> }: { children?: ReactNode }) {
  const { user } = useAuth()
  return (
    user && (
      <div className={classes.own}>
        <Suspense>{children}</Suspense>
      </div>
    )
  )
}
