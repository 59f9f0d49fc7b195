/*
 * Lists the hunters from results with their rank, knockouts, claimed heads and combined points.
 * Ranks, order and totals arrive ready made, so this only decides which parts are worth showing:
 * counts of zero are left out of both the badges and the captions.
 */
import { Badge } from '@mantine/core'
import { Swords } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { ClubResults } from '../club-results.ts'

/**
 * Adds the points only when there are some, so a knockout that brought nothing does not read as
 * +0. For example, three knockouts worth 45 points give 🥊 3 +45, and the same three worth 0 give
 * just 🥊 3.
 */
const withPoints = (text: string, points: number) => (points > 0 ? `${text} +${formatNumber(points)}` : text)

/** Who took others out, and what it brought him. */
export const Hunters = ({ results: { hunters, figures } }: { results: ClubResults }) => (
  <>
    <SectionHeading title="Нокауты и охота" caption="RPS баунти">
      {figures.knockouts > 0 && <Badge>🥊 {figures.knockouts}</Badge>}
      {figures.claimedHeads > 0 && <Badge>🎯 {figures.claimedHeads}</Badge>}
    </SectionHeading>
    {hunters.length ? (
      <RowList rows={hunters}>
        {({ entry, rank, knockouts, knockoutRps, heads, headRps, total }) => (
          <Row
            key={entry.id}
            leading={
              <>
                <PlaceBadge place={rank} />
                <PlayerAvatar player={entry.player} />
              </>
            }
            title={entry.player?.name ?? 'Игрок'}
            caption={
              <>
                {knockouts > 0 && <span>{withPoints(`🥊 ${knockouts}`, knockoutRps)}</span>}
                {heads > 0 && <span>{withPoints(`🎯 ${heads}`, headRps)}</span>}
              </>
            }
            figure={`+${formatNumber(total)}`}
          />
        )}
      </RowList>
    ) : (
      <EmptyState icon={Swords} title="Нокаутов и целей охоты пока нет" />
    )}
  </>
)
