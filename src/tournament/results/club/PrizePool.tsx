/*
 * Breaks the pool down into entries, re-entries and add-ons, then lists what each place pays. The
 * parts, their sum and the prizes are all taken from results, and the payout list is skipped while
 * there are no prizes.
 */
import { Text } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { formatRps } from '../../record/money.ts'
import type { ClubResults } from '../club-results.ts'

const PLACES = ['место', 'места', 'мест'] as const

/** What the points are made of, and how the places share them. */
export function PrizePool({ results }: { results: ClubResults }) {
  // A prize may have no finisher yet; its row then shows the place number as the title, with no
  // avatar or rating. earned falls back to rps_points only when it is undefined. When the two are
  // equal the small text gives the percentage, otherwise it gives the table's own value: with 100
  // in the table and 120 earned, the row shows 120 with по таблице 100 beneath.
  const { prizes, figures, ratingOf } = results
  const { entries, reentries, addons, poolParts, pool } = figures
  return (
    <>
      <SectionHeading title="Призовой фонд" />
      <Figures
        items={[
          ['Базовый', formatRps(poolParts.entries), counted(entries, PLAYERS)],
          ['Re-entry', formatRps(poolParts.reentries), `${reentries} re-entry`],
          ['Add-on', formatRps(poolParts.addons), `${addons} addon`],
          ['ИТОГО', formatRps(pool)],
        ]}
      />
      {prizes.length > 0 && (
        <>
          <SectionHeading title={`Структура выплат (${counted(prizes.length, PLACES)})`} />
          <RowList rows={prizes}>
            {({ place, percentage, rps_points, finisher, earned = rps_points }) => (
              <Row
                key={place}
                leading={
                  <>
                    <PlaceBadge place={place} />
                    {finisher && <PlayerAvatar player={finisher.player} />}
                  </>
                }
                title={finisher?.player?.name ?? `${place} место`}
                caption={finisher && formatRps(ratingOf(finisher))}
                figure={
                  <>
                    {formatRps(earned)}
                    <Text size="sm" c="dimmed">
                      {earned === rps_points ? `${percentage}%` : `по таблице ${formatNumber(rps_points)}`}
                    </Text>
                  </>
                }
              />
            )}
          </RowList>
        </>
      )}
    </>
  )
}
