/*
 * Lists the players who spent the most, with place, number of tournaments and share of the
 * turnover. Places are given by position in the list, so the spenders must arrive sorted from the
 * highest total down, and equal totals still get different places.
 */
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatRubles, TOURNAMENTS } from '@/ui/text/format.ts'
import type { TopSpender } from './queries.ts'
import { percentOf } from './summary.ts'

interface TopSpendersProps {
  /**
   * Must not be empty: the caption reads the number of all players from the first row. The
   * dashboard checks the length before rendering.
   */
  spenders: readonly TopSpender[]
  /**
   * The whole for the percentages: 2,500 out of 10,000 is 25%. It has to cover the same period as
   * the spenders.
   */
  totalRevenue: number
}

/** Who brings the club the most. */
export const TopSpenders = ({ spenders, totalRevenue }: TopSpendersProps) => (
  <section>
    <SectionHeading
      title="Топ игроков по обороту"
      caption={`${spenders.length} из ${spenders[0]?.of_players}`}
    />
    <RowList rows={spenders.map((spender, index) => ({ ...spender, place: index + 1 }))}>
      {({ id, place, nickname, avatar_url, total, tournaments }) => (
        <Row
          key={id}
          leading={
            <>
              <PlaceBadge place={place} />
              <PlayerAvatar player={{ id, name: nickname ?? '', avatar_url }} />
            </>
          }
          title={nickname}
          caption={`${counted(tournaments ?? 0, TOURNAMENTS)} · ${percentOf(total ?? 0, totalRevenue)}% от оборота`}
          figure={formatRubles(total)}
        />
      )}
    </RowList>
  </section>
)
