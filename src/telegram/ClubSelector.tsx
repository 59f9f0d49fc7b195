/*
 * Lets a player pick a club from a searchable list or go on without one. The clubs come from
 * useClubs already sorted, and the search narrows that list on the device, so typing sends no new
 * request. Nothing here navigates: both outcomes go to the callbacks in the props, and the caller
 * decides what opens.
 */
import { Badge, Stack } from '@mantine/core'
import { LayoutGrid, SearchX } from 'lucide-react'
import { useState } from 'react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { triggerHaptic } from '@/core/device/haptics.ts'
import { CLAN_EMBLEMS } from '@/player/family/family.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CLUBS, counted, formatNumber, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import classes from './ClubSelector.module.css'
import { type ListedClub, useClubs } from './clubs.ts'

/**
 * The comparison is strict: a club with a rating of exactly 5000 gets no badge, one with 5001
 * does.
 */
const TOP_RATING = 5000

interface ClubSelectorProps {
  onSelectClub: (club: ListedClub) => void
  onContinueWithoutClub: () => void
}

/** Whose mini app to open. */
export function ClubSelector({ onSelectClub, onContinueWithoutClub }: ClubSelectorProps) {
  const clubs = useClubs()
  const [sought, setSought] = useState('')
  return (
    <main className={classes.page}>
      <SectionHeading level={1} title="Выберите клуб" caption="Присоединитесь к покерному сообществу" />
      <SearchField label="Поиск клуба" placeholder="Поиск клуба..." value={sought} onChange={setSought} />
      <Card
        title="Войти без клуба"
        caption="Доступ ко всем турнирам и рейтингу"
        actions={<LayoutGrid size={20} aria-hidden />}
        onClick={onContinueWithoutClub}
      />
      <QueryState query={clubs} waiting={<WaitingState text="Загрузка клубов..." />} isEmpty={() => false}>
        {(all) => {
          // QueryState is told that no result is empty, so a list without clubs and a search
          // without a match both end here: the heading stays with a count of 0, and the empty
          // state takes the place of the rows.
          const found = all.filter(({ name, description }) => isFound(sought, name, description))
          return (
            <Stack component="section" gap="md">
              <SectionHeading title="Доступные клубы" caption={counted(found.length, CLUBS)} />
              {found.length ? (
                <RowList rows={found}>
                  {(club) => <ClubRow key={club.id} club={club} onPress={() => onSelectClub(club)} />}
                </RowList>
              ) : (
                <EmptyState icon={SearchX} title="Клубы не найдены" />
              )}
            </Stack>
          )
        }}
      </QueryState>
    </main>
  )
}

/**
 * A club without an emblem id is looked up under 0, and an id that CLAN_EMBLEMS lacks falls back
 * to the slot machine sign.
 */
function ClubRow({ club, onPress }: { club: ListedClub; onPress: () => void }) {
  // A missing rating counts as 0, which hides both the badge and the figure. The figure is tested
  // with `rating > 0` rather than `rating` alone, because React would print a bare 0.
  const rating = club.total_rating ?? 0
  return (
    <Row
      leading={
        <ClubLogo club={club} size={48} variant="light">
          {CLAN_EMBLEMS[club.emblem_id ?? 0] ?? '🎰'}
        </ClubLogo>
      }
      title={
        <>
          {club.name}{' '}
          {rating > TOP_RATING && (
            <Badge variant="filled" size="sm">
              TOP
            </Badge>
          )}
        </>
      }
      caption={
        <>
          {club.description && <span className={classes.description}>{club.description}</span>}
          {counted(club.member_count, PLAYERS)} · {counted(club.tournament_count, TOURNAMENTS)}
        </>
      }
      figure={rating > 0 && formatNumber(rating)}
      onClick={() => {
        triggerHaptic()
        onPress()
      }}
    />
  )
}
