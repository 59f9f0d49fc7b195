import { Avatar } from '@mantine/core'
import { EyeOff } from 'lucide-react'
import { useEffect } from 'react'
import { Link } from 'react-router'
import { useClubRecord } from '@/club/club.ts'
import { resolveImageUrl } from '@/core/files/images.ts'
import classes from '@/core/shell/Home.module.css'
import { SiteTools } from '@/core/shell/SiteTools.tsx'
import { useSite } from '@/core/site/site.ts'
import { PublishedTournaments } from '@/tournament/schedule/PublishedTournaments.tsx'
import { EmptyState, FailedState, WaitingState } from '@/ui/States.tsx'

/** A club's own site: who it is and when it plays. */
export default function ClubHome({ clubId }: { clubId: string }) {
  const { mode } = useSite()
  const { data: club, isError, refetch } = useClubRecord(clubId)
  const name = club?.name
  useEffect(() => {
    if (name) document.title = name
  }, [name])

  if (!club) return isError ? <FailedState onRetry={refetch} full /> : <WaitingState full />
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
    <div className={classes.page}>
      <header className={classes.top}>
        <SiteTools />
      </header>
      <main>
        <div className={classes.club}>
          <Avatar
            src={resolveImageUrl(club.logo_url)}
            name={club.name}
            color="accent"
            size={88}
            radius="lg"
          />
          <div>
            <h1>{club.name}</h1>
            {club.description && <p>{club.description}</p>}
          </div>
        </div>
        <PublishedTournaments clubId={clubId} />
      </main>
      <footer className={classes.legal}>
        <Link to="/terms">Оферта</Link>
        <Link to="/privacy">Конфиденциальность</Link>
      </footer>
    </div>
  )
}
