/*
 * Shows a club's name, description and published tournaments on its front page. The club's record
 * comes first: until it is there, the page shows waiting or failure, and the tournaments are not
 * mounted.
 */
import { EyeOff } from 'lucide-react'
import { useEffect } from 'react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useClubRecord } from '@/club/club.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useSite } from '@/core/site/site.ts'
import { PublishedTournaments } from '@/tournament/schedule/PublishedTournaments.tsx'
import { EmptyState, FailedState, WaitingState } from '@/ui/States.tsx'
import classes from './ClubHome.module.css'

/** A club's own site: who it is and when it plays. */
export default function ClubHome({ clubId }: { clubId: string }) {
  const { mode } = useSite()
  const { data: club, isError, refetch } = useClubRecord(clubId)
  const name = club?.name
  // Waits for the name, so the title isn't overwritten with nothing while the record loads.
  useEffect(() => {
    if (name) document.title = name
  }, [name])

  // The record is tested before the error, so a club already loaded stays on the screen if a later
  // refetch fails.
  if (!club) return isError ? <FailedState onRetry={refetch} full /> : <WaitingState full />
  // Only the aggregator turns an unpublished club away; in other modes the page goes on to show
  // it.
  if (mode === 'aggregator' && !club.is_public) {
    return (
      <EmptyState
        icon={EyeOff}
        title="Клуб не опубликован"
        text="Этот клуб пока не доступен в каталоге Кортаро. Возможно, владелец ещё не подключил публикацию."
        full
      />
    )
  }
  return (
    <PublicPage width="list" isFront>
      <div className={classes.club}>
        <ClubLogo club={club} size={88} radius="lg" />
        <div>
          <h1>{club.name}</h1>
          {club.description && <p>{club.description}</p>}
        </div>
      </div>
      <PublishedTournaments clubId={clubId} />
    </PublicPage>
  )
}
