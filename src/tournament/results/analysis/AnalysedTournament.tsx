/*
 * Previews what a played tournament's places would bring, in money and in rating points.
 * `usePrizes` loads the data once, and its parts are handed down to the summary, the prize
 * structure and the list of points. `describePayouts` works out the payout table and the money for
 * these parts, so that the fund in the summary and the prizes in the rows rest on the same
 * figures. Points come from a separate query, `usePreviewedResults`, and are matched to players by
 * id.
 */
import { Alert, Badge, Stack, Text } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatRubles, formatSigned } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { entryRevenue, sharePool } from '../../record/money.ts'
import { useEntries } from '../../seating/queries.ts'
import { PrizeStructure } from '../../structures/prizes/PrizeStructure.tsx'
import { buildPayoutStructure } from '../../structures/prizes/payouts.ts'
import { type PrizeData, usePrizes } from '../../structures/queries.ts'
import { usePreviewedResults } from '../queries.ts'

/** What a tournament without results is going to bring its players. */
export function AnalysedTournament({ tournamentId }: { tournamentId: string }) {
  return (
    <QueryState query={usePrizes(tournamentId)}>
      {(data) => (
        <Stack gap="lg">
          <Summary data={data} />
          <PrizeStructure
            tournamentId={tournamentId}
            mode="analysis"
            title="Структура призового фонда"
            revenue={describePayouts(data).revenue}
          />
          <SectionHeading title="Расчет рейтинговых очков (RPS)" />
          <WithoutPlace tournamentId={tournamentId} />
          <PreviewedPoints data={data} />
        </Stack>
      )}
    </QueryState>
  )
}

/** Who has played and has no place gets no points either. */
function WithoutPlace({ tournamentId }: { tournamentId: string }) {
  const { data: entries = [] } = useEntries(tournamentId)
  // A place of null or 0 counts as none. Those still 'registered' or 'waitlisted' are left out,
  // because they haven't played and their missing place is no mistake.
  const names = entries
    .filter(({ status, final_position }) => !final_position && !['registered', 'waitlisted'].includes(status))
    .map(({ player }) => player?.name ?? 'Игрок')
  // Covers loading too: until the entries arrive the list is empty, so no warning flashes up.
  if (!names.length) return null
  return (
    <Alert color="warning" title="Не все участники имеют корректные позиции!">
      Участники без позиций: {names.join(', ')}. Очков они не получат.
    </Alert>
  )
}

/** Those who came, the table by which they are paid, and the money that it shares. */
function describePayouts({ tournament, registrations, payouts }: PrizeData) {
  // Counts entries that have a place, not all registrations: 20 registrations of which 18 have one
  // give 18. Null and 0 don't count.
  const players = registrations.filter((entry) => entry.final_position).length
  // A stored payout table wins; the one built from the number of players is used only when none is
  // stored. Revenue is reckoned from all registrations, including those without a place.
  return {
    players,
    places: payouts.length ? payouts : buildPayoutStructure(players),
    revenue: entryRevenue(tournament, registrations).total,
  }
}

/**
 * The number of paid places is the length of the chosen table, so it also reflects a table that
 * was built rather than stored.
 */
function Summary({ data }: { data: PrizeData }) {
  const { players, places, revenue } = describePayouts(data)
  return (
    <>
      <SectionHeading title={data.tournament.name}>
        <Badge>Завершен</Badge>
      </SectionHeading>
      <Figures
        items={[
          ['Участников', players],
          ['Призовой фонд', formatRubles(revenue)],
          ['Призовых мест', places.length],
          ['Бай-ин', formatRubles(entryFee(data.tournament))],
        ]}
      />
    </>
  )
}

function PreviewedPoints({ data }: { data: PrizeData }) {
  const { id } = data.tournament
  const { data: entries = [] } = useEntries(id)
  const { places, revenue } = describePayouts(data)
  // Splits the revenue by the percentages in table order. The rows below look prizes up by index,
  // so the table has to run from first place on without gaps.
  const prizes = sharePool(
    revenue,
    places.map((place) => place.percentage),
  )
  // The list has its own waiting and empty states, so the summary and prizes above appear without
  // waiting for the points. In a row's caption, a part worth 0 points shows its text alone, and
  // the texts serve as keys, so they must differ within one result.
  return (
    <QueryState
      query={usePreviewedResults(id)}
      waiting={<WaitingRows />}
      empty={<EmptyState title="Нет участников с корректными позициями" />}
    >
      {(results) => (
        <RowList rows={results}>
          {({ player_id, position, elo_change, parts }) => {
            // The entries come from another query and may arrive after the points. Until then, or
            // when nobody matches, the row shows the generic name 'Игрок' instead of failing.
            const player = entries.find((entry) => entry.player_id === player_id)?.player ?? null
            // Places count from 1 and the array from 0: place 1 reads `prizes[0]`. With three paid
            // places, place 4 reads `prizes[3]`, which is undefined, and the row then leaves out
            // the winnings.
            const prize = prizes[position - 1]
            return (
              <Row
                key={player_id}
                leading={
                  <>
                    <PlaceBadge place={position} />
                    <PlayerAvatar player={player} drawn />
                  </>
                }
                title={player?.name ?? 'Игрок'}
                caption={parts.map(({ text, points }) => (
                  <span key={text}>{points ? `${text}: ${formatSigned(points)}` : text}</span>
                ))}
                figure={
                  <>
                    {formatSigned(elo_change)} RPS
                    {prize !== undefined && (
                      <Text size="sm" c="dimmed">
                        Выигрыш: {formatRubles(prize)}
                      </Text>
                    )}
                  </>
                }
              />
            )
          }}
        </RowList>
      )}
    </QueryState>
  )
}
