/*
 * Finds out which club the current host belongs to and shows that club's site, or explains why
 * there is none. `ClubDomainApp` does the lookup and handles waiting and failure; `ClubSite` gets
 * a known id, loads the record and adds it to the site's context for the routes beneath.
 */
import { Button } from '@mantine/core'
import { TriangleAlert } from 'lucide-react'
import { useMemo } from 'react'
import { useClubRecord } from '@/club/club.ts'
import ClubMobileSite, { prepare } from '@/club-site/ClubMobileSite.tsx'
import { toTypedDomain } from '@/core/site/domain-name.ts'
import { platformHere } from '@/core/site/own-address.ts'
import { PORTAL_DOMAIN } from '@/core/site/settings.ts'
import { SiteProvider, useSite } from '@/core/site/site.ts'
import { localParameter } from '@/core/site/site-mode.ts'
import { failureText, isRefusal } from '@/core/writing/write.ts'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { useClubDomainLookup } from './club-domain.ts'
import { OtherSite } from './OtherSite.tsx'
import { RouteTable } from './RouteTable.tsx'

export { prepare }

/** The whole application on a club's own host: the club's site, without the platform around it. */
export default function ClubDomainApp() {
  const { clubId, subdomain, customDomain, loading, error, retry } = useClubDomainLookup()
  // Asked first, because a missing `clubId` means "not found" only after the lookup has ended.
  if (loading) return <WaitingState text="Загрузка клуба…" full />
  if (clubId) return <ClubSite clubId={clubId} />

  // The name shown is the one that was looked up. With a `subdomain` parameter that is the
  // subdomain under `PORTAL_DOMAIN`; otherwise it is the custom domain or, failing that, the host
  // in the address bar.
  const domain = localParameter(location, 'subdomain')
    ? `${subdomain}.${PORTAL_DOMAIN}`
    : toTypedDomain(customDomain ?? location.hostname)
  // A refusal brings its own text, any other error is put down to the connection, and no error at
  // all means that the domain has no club. Only the first two offer another try.
  return (
    <EmptyState
      icon={TriangleAlert}
      title="Клуб не найден"
      text={
        isRefusal(error) ? (
          failureText(error)
        ) : error ? (
          <>
            Не удалось проверить домен <code>{domain}</code>. Проверьте подключение и попробуйте ещё раз.
          </>
        ) : (
          <>
            Домен <code>{domain}</code> не привязан ни к одному клубу.
          </>
        )
      }
      full
    >
      {error && (
        <Button variant="default" onClick={() => retry()}>
          Повторить
        </Button>
      )}
      <Button component="a" href={platformHere.href} variant="subtle">
        Перейти на {platformHere.host} →
      </Button>
    </EmptyState>
  )
}

function ClubSite({ clubId }: { clubId: string }) {
  const { data: club } = useClubRecord(clubId)
  const site = useSite()
  // The pages don't wait for the record: until it arrives `club` is undefined, and a null becomes
  // undefined too. The memo keeps the context value the same between renders, so its readers are
  // drawn again only when the site or the club changes.
  const clubSite = useMemo(() => ({ ...site, club: club ?? undefined }), [site, club])
  return (
    <SiteProvider value={clubSite}>
      <AccentTheme color={club?.primary_color}>
        <RouteTable
          otherwise={
            <OtherSite clubId={clubId}>
              <ClubMobileSite overrideClubId={clubId} />
            </OtherSite>
          }
        />
      </AccentTheme>
    </SiteProvider>
  )
}
