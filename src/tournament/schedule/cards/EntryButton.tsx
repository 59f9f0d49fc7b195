import { Button, Skeleton } from '@mantine/core'
import { type ReactNode, Suspense } from 'react'
import { Link, useLocation } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { TOURNAMENT_PARAMETER } from '../details/tournament-address.ts'
import type { ListedTournament } from '../queries.ts'
import { useEntry } from '../use-entry.ts'

const OwnEntry = lazyPart(() => import('./OwnEntry.tsx'))

export interface EntryButtonProps {
  tournament: ListedTournament
  /** Offers to give the place back, too. */
  offersToCancel?: boolean
  /** On a card in a list, where the next step says all; a visitor signs in first. */
  isInList?: boolean
  /** On a slide a queue is joined, not left. */
  isOnSlide?: boolean
  /** What stands here when nobody can enter. */
  closed?: ReactNode
}

export const QUEUE_COLOUR = 'warning'

/** The one step that is open to this person: enter, take an offered place, queue up; for a visitor, to sign in. */
export function EntryButton(props: EntryButtonProps) {
  const { tournament, isInList, closed } = props
  const { t } = useTranslation()
  const { isAuthenticated } = useAuth()
  const own = useEntry(tournament)
  const { pathname, search } = useLocation()

  if (own.state.kind === 'closed') return closed
  if (isAuthenticated)
    return (
      <Suspense fallback={<Skeleton height="2.75rem" />}>
        <OwnEntry {...props} own={own} />
      </Suspense>
    )
  const back = new URLSearchParams(search)
  back.set(TOURNAMENT_PARAMETER, tournament.id)
  const isFull = own.state.kind === 'full'
  const [inList, alone] = isFull
    ? (['home.queueUp', 'home.signInToQueue'] as const)
    : (['home.signUp', 'home.signInToEnter'] as const)
  return (
    <Button
      fullWidth
      color={isFull ? QUEUE_COLOUR : undefined}
      component={Link}
      to={signInAddress(`${pathname}?${back}`)}
    >
      {t(isInList ? inList : alone)}
    </Button>
  )
}
