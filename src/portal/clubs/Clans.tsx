/*
 * Shows the public clubs with a search, a choice of order and a preview, all three kept in the
 * address. One query feeds the totals, the side column, the cards and the preview. The totals and
 * the side column take every club, while the cards take only those that match the search. Pressing
 * a card puts the club's id into the address, and the panel opens for the club found by that id.
 */
import { Button } from '@mantine/core'
import { Building2, MapPin } from 'lucide-react'
import { Link } from 'react-router'
import { isClubGone } from '@/club/gone-clubs.ts'
import { type PublicClub, usePublicClubs } from '@/club/public-clubs.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useChoiceInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useGoneFromAddress, useInAddress } from '@/core/site/in-address.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { AnimatedCounter } from '@/ui/figures/AnimatedCounter.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { CatalogueAside } from './CatalogueAside.tsx'
import { ClubCatalogueCard } from './ClubCatalogueCard.tsx'
import { type ClubOrder, sortClubs, summarise } from './catalogue.ts'
import { NoClubs } from './NoClubs.tsx'
import { useCounted } from './use-counted.ts'

/**
 * The dynamic import keeps the panel and what only it uses out of the page's own bundle; the
 * function picks the named export, as the module has no default one.
 */
const ClubPreviewPanel = optional(async () => (await import('./ClubPreviewPanel.tsx')).ClubPreviewPanel)

/**
 * One constant for all renders: a new empty array each time would look like a change to whatever
 * compares the clubs by identity.
 */
const NONE: readonly PublicClub[] = []

/** Every public club, for somebody who looks for one to play in. */
export default function Clans() {
  const { t } = useTranslation()
  const count = useCounted()
  const isWide = useScreen('desktop')
  const query = usePublicClubs()
  const clubs = query.data ?? NONE
  const all = summarise(clubs)
  const known = query.data && all
  const { sought, typed, type } = useSearchInAddress()
  // The const assertion keeps each value as its own literal type instead of string, which lets the
  // options agree with ClubOrder.
  const orders = [
    { value: 'rating', label: t('clubs.byRating') },
    { value: 'members', label: t('clubs.byMembers') },
    { value: 'tournaments', label: t('clubs.byTournaments') },
  ] as const
  const [order, choose] = useChoiceInAddress<ClubOrder>('order', orders)
  const preview = useInAddress('club')
  // The address can name a club that the list doesn't hold. The lookup at the end then gives
  // undefined, which the panel treats as closed, and this hook gets the message and the way to
  // take the id out of the address.
  useGoneFromAddress(isClubGone(query, preview.value), t('clubs.gone'), preview.close)
  // The search narrows before the sorting, so a card's index counts among the found clubs: if
  // three match, they get 0, 1 and 2 under the order by rating.
  const shown = sortClubs(
    clubs.filter(({ name }) => isFound(sought, name)),
    order,
  )
  const line = [
    count(all.clubs, 'clubs.clubsCount'),
    count(all.players, 'clubs.playersCount'),
    count(all.tournaments, 'clubs.tournamentsCount'),
  ].join(' • ')
  // The side column waits for the data, because with the empty list it would say that no
  // tournaments are planned. QueryState's emptiness is judged by the shown clubs and not by the
  // answer, so a search without a match counts as empty too; the sought text then decides between
  // "not found" and "no clubs yet".
  return (
    <PublicPage
      width="public"
      head={{ pageSlug: 'clans' }}
      aside={isWide && query.data && <CatalogueAside clubs={clubs} />}
    >
      <SectionHeading
        level={1}
        title={t(isWide ? 'clubs.desktopTitle' : 'clubs.title')}
        caption={isWide && query.data ? line : t('clubs.subtitle')}
      >
        {/* Wide screens have it beside the list. */}
        {!isWide && (
          <Button component={Link} to="/map" variant="default" leftSection={<MapPin size={18} aria-hidden />}>
            {t('nav.map')}
          </Button>
        )}
      </SectionHeading>
      <SearchField
        label={t('clubs.searchClub')}
        placeholder={t('clubs.searchClub')}
        value={typed}
        onChange={type}
      />
      <Figures
        isAboveList
        items={[
          [t('clubs.clubsCount'), <AnimatedCounter key="clubs" value={known?.clubs} />],
          [t('clubs.playersCount'), <AnimatedCounter key="players" value={known?.players} />],
          [t('clubs.tournamentsCount'), <AnimatedCounter key="tournaments" value={known?.tournaments} />],
          [t('clubs.avgRating'), <AnimatedCounter key="rating" value={known?.rating} />],
        ]}
      />
      <Choices label="Порядок" options={orders} value={order} onChange={choose} />
      <QueryState
        query={query}
        waiting={<WaitingState text={t('clubs.loadingClubs')} />}
        isEmpty={() => !shown.length}
        empty={
          sought ? (
            <EmptyState icon={Building2} title={t('clubs.notFoundTitle')} text={t('clubs.notFoundHint')} />
          ) : (
            <NoClubs icon={Building2} />
          )
        }
      >
        {() => (
          <CardGrid items={shown}>
            {(club) => (
              <ClubCatalogueCard
                club={club}
                index={order === 'rating' ? shown.indexOf(club) : undefined}
                onOpen={() => preview.open(club.id)}
              />
            )}
          </CardGrid>
        )}
      </QueryState>
      <OnceOpen isOpen={preview.value !== null} onClose={preview.close}>
        <ClubPreviewPanel club={clubs.find(({ id }) => id === preview.value)} onClose={preview.close} />
      </OnceOpen>
    </PublicPage>
  )
}
