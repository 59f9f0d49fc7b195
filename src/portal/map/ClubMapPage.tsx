/*
 * Keeps the search, the city and the chosen club in the address and derives the rest from them
 * while rendering. The clubs pass through the city and text filter into the list, and those with
 * coordinates go on to the map. A press on a row or a marker writes the club's id to the address,
 * which selects the row, opens the card and sends the map there.
 */
import { Badge, Loader } from '@mantine/core'
import { Globe, MapPinOff } from 'lucide-react'
import { Suspense, useMemo } from 'react'
import { isClubGone } from '@/club/gone-clubs.ts'
import { usePublicClubs } from '@/club/public-clubs.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useFilterInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useGoneFromAddress } from '@/core/site/in-address.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CLUBS, counted, formatNumber } from '@/ui/text/format.ts'
import classes from './ClubMapPage.module.css'
import { ClubRow } from './ClubRow.tsx'
import { citiesOf, findClubs, isPlaced, isSameCity, type MapClub, toMapClub } from './map-clubs.ts'

const ChosenClub = optional(async () => (await import('./ChosenClub.tsx')).default)
/**
 * The dynamic import keeps Leaflet and its styles apart from this page's code until the map is
 * drawn.
 */
const ClubMap = lazyPart(() => import('./ClubMap.tsx'))

const NONE: readonly MapClub[] = []
/**
 * Stands in both for the clubs being read and for the map's code being loaded, so the one wait
 * passes into the other without a change of picture.
 */
const MAP_IS_COMING = <Loader className={classes.coming} aria-label="Загрузка карты" />

/** Where the city's clubs are. */
export default function ClubMapPage() {
  const { t } = useTranslation()
  const query = usePublicClubs()
  // The memo keeps the club objects the same between renders. The rows compare them with `===`,
  // and the filters below build on them.
  const clubs = useMemo(() => query.data?.map(toMapClub) ?? NONE, [query.data])
  // The field shows `typed`, while the filter works with `sought`.
  const { sought, typed, type } = useSearchInAddress()
  const [chosenId, choose] = useFilterInAddress('club')
  const [givenCity, chooseCity] = useFilterInAddress('city')
  const cities = citiesOf(clubs)
  // Turns whatever the address says into the spelling used by the choices: `москва` selects
  // `Москва`. A city that no club has becomes null, which means all cities.
  const city = cities.find((one) => isSameCity(one, givenCity)) ?? null
  const shown = useMemo(() => findClubs(clubs, city, sought), [clubs, city, sought])
  // The map's view reacts to a new array, so without the memo each render of the page would check
  // again whether to fly to the clubs.
  const placed = useMemo(() => shown.filter(isPlaced), [shown])
  // Looked up among all clubs, not the filtered ones, so the card stays open when a search hides
  // its row.
  const chosen = clubs.find(({ id }) => id === chosenId)
  useGoneFromAddress(isClubGone(query, chosenId), t('clubs.gone'), () => choose(null))
  // A second press on the selected row or city clears it, whereas a marker press just chooses. The
  // list is judged empty by `shown`, so a search without a match gets the empty state even though
  // clubs were read. A chosen club without coordinates still opens its card, but the map gets
  // undefined and doesn't move.
  return (
    <PublicPage
      width="public"
      head={{ pageSlug: 'map' }}
      footer={null}
      top={
        <>
          <SectionHeading level={1} title="Карта клубов" caption="Найдите покерный клуб рядом с вами">
            {query.data && (
              <Badge size="lg" variant="default" tt="none" leftSection={<Globe size={14} aria-hidden />}>
                {counted(clubs.length, CLUBS)}
              </Badge>
            )}
          </SectionHeading>
          <div className={classes.filters}>
            <SearchField
              label="Поиск клуба или адреса"
              placeholder="Поиск клуба или адреса..."
              value={typed}
              onChange={type}
            />
            <Choices
              label="Город"
              options={[
                { value: null, label: 'Все города' },
                ...cities.map((one) => ({ value: one, label: one })),
              ]}
              value={city}
              onChange={(one) => chooseCity(one === city ? null : one)}
            />
          </div>
        </>
      }
      // Where the clubs can't be read, the place of the map says so.
      aside={
        (query.data || query.isLoading) && (
          <div className={classes.side} data-chosen={Boolean(chosen) || undefined}>
            <SectionHeading title={query.data ? `Клубы (${formatNumber(shown.length)})` : 'Клубы'} />
            <div className={classes.list}>
              <QueryState
                query={query}
                waiting={<WaitingRows count={4} />}
                isEmpty={() => !shown.length}
                empty={<EmptyState icon={MapPinOff} title="Клубы не найдены" />}
              >
                {() => (
                  <RowList rows={shown}>
                    {(club) => (
                      <ClubRow
                        key={club.id}
                        club={club}
                        isSelected={club === chosen}
                        onClick={() => choose(club === chosen ? null : club.id)}
                      />
                    )}
                  </RowList>
                )}
              </QueryState>
            </div>
            <OnceOpen isOpen={Boolean(chosen)} onClose={() => choose(null)}>
              {chosen && <ChosenClub key={chosen.id} club={chosen} onClose={() => choose(null)} />}
            </OnceOpen>
          </div>
        )
      }
    >
      <div className={classes.map}>
        {query.data ? (
          <Suspense fallback={MAP_IS_COMING}>
            <ClubMap
              clubs={placed}
              chosen={chosen && isPlaced(chosen) ? chosen : undefined}
              onChoose={choose}
            />
          </Suspense>
        ) : (
          <Unread query={query} waiting={MAP_IS_COMING} />
        )}
      </div>
    </PublicPage>
  )
}
