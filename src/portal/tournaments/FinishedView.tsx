/*
 * Lists finished tournaments for the given club and search text, and lets the reader ask for more.
 * The limit is kept here and is part of the query, so raising it reads the list again under the
 * new limit. Pressing a player opens him through the address, with `PlayerInAddress` drawing him
 * beneath the list.
 */
import { Award } from 'lucide-react'
import { useState } from 'react'
import { withMore } from '@/core/backend/all-rows.ts'
import { PlayerInAddress, usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { FinishedTournaments } from '@/tournament/results/public/FinishedTournaments.tsx'
import { useFinishedList } from '@/tournament/results/public/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'

/**
 * The limit to begin with.
 */
const PAGE = 30

interface FinishedViewProps {
  clubId: string | undefined
  /** Part of a tournament's name, or of a player's who took part. */
  sought: string
}

/** The city's evenings that are over, the newest first. */
export default function FinishedView({ clubId, sought }: FinishedViewProps) {
  const [limit, setLimit] = useState(PAGE)
  const query = useFinishedList({ clubId, sought, limit, isPublic: true })
  const player = usePlayerInAddress()
  // Decides between two empty states: nothing matches the filter, or nothing has finished yet.
  const isNarrowed = Boolean(clubId || sought)
  return (
    <>
      <QueryState
        query={query}
        waiting={<WaitingRows />}
        empty={
          <EmptyState
            icon={Award}
            title={isNarrowed ? 'Ничего не найдено' : 'Завершённых турниров пока нет'}
            text={
              isNarrowed
                ? 'Попробуйте другой клуб или запрос'
                : 'Результаты появятся после завершения турниров'
            }
          />
        }
      >
        {(tournaments) => {
          // Each row carries the number of matches in total, so the first one is enough. With 30
          // rows and `found` at 74 there is a way to more; with `found` at 30 there isn't.
          // `isPlaceholderData` tells the list that it still shows earlier rows while new ones are
          // read.
          const found = tournaments[0]?.found ?? 0
          return (
            <>
              <SectionHeading title={`Завершённые турниры (${formatNumber(found)})`} />
              <FinishedTournaments
                tournaments={tournaments}
                onPlayerClick={player.open}
                onMore={found > tournaments.length ? () => setLimit(withMore(limit)) : undefined}
                isReading={query.isPlaceholderData}
              />
            </>
          )
        }}
      </QueryState>
      <PlayerInAddress />
    </>
  )
}
