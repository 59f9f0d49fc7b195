/*
 * Shows the outcome of a tournament in one of two forms. Once results holds rated or unrated rows,
 * those are drawn, the rated ones as a table and the rest as a short list below it. Before that,
 * the finishers so far are listed with the prize their place would bring. The heading and the
 * button for posting the results serve both forms.
 */
import { Hourglass } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatSigned, OF_PARTICIPANTS } from '@/ui/text/format.ts'
import { reentryCount } from '../../record/fields.ts'
import { formatRps } from '../../record/money.ts'
import { getPlace } from '../../seating/ending/places.ts'
import { describeHunter, describeKnockouts, NO_BOUNTIES } from '../bounties.ts'
import type { ClubResults } from '../club-results.ts'
import { PostResults } from '../PostResults.tsx'
import { ResultsTable } from '../ResultsTable.tsx'

/**
 * The second and third forms are the same on purpose: the participle reads alike after 2 and after
 * 5, but the forms still have to fill the one, few and many positions.
 */
const FINISHED = ['финишировавший', 'финишировавших', 'финишировавших'] as const
const KNOCKOUTS = ['нокаут', 'нокаута', 'нокаутов'] as const

interface FinalPlacesProps {
  tournament: { id: string; name: string }
  results: ClubResults
}

/** The stored results or, until there are any, who is out and what his place will bring. */
export function FinalPlaces({ tournament, results }: FinalPlacesProps) {
  const { finishers, rated, unrated, bounties, hasKnockouts, hasHunt, figures } = results
  // Either list is enough to count as stored results, so a tournament with only unrated rows does
  // not fall back to the finishers. The posting button is looser and also appears when there are
  // merely finishers.
  const hasResults = rated.length + unrated.length > 0
  return (
    <>
      <SectionHeading
        title={`Результаты: ${tournament.name}`}
        caption={
          `${counted(finishers.length, FINISHED)} из ${counted(figures.entries, OF_PARTICIPANTS)}` +
          (hasKnockouts && figures.knockouts ? ` • 🥊 ${counted(figures.knockouts, KNOCKOUTS)}` : '')
        }
      >
        {(hasResults || finishers.length > 0) && (
          <PostResults tournamentId={tournament.id} done="Результаты опубликованы в Telegram! 🎉" />
        )}
      </SectionHeading>
      {rated.length > 0 && (
        <ResultsTable results={rated} bounties={hasKnockouts || hasHunt ? bounties : undefined} />
      )}
      {unrated.length > 0 && (
        <>
          <SectionHeading level={3} title={`Остальные участники (${unrated.length})`} />
          <RowList rows={unrated} areShort>
            {(result) => (
              <Row
                key={result.id}
                leading={<PlaceBadge place={result.position} />}
                title={result.player?.name ?? 'Игрок'}
                caption={describeHunter(bounties.get(result.player_id) ?? NO_BOUNTIES)}
              />
            )}
          </RowList>
        </>
      )}
      {!hasResults && <Finishers results={results} />}
    </>
  )
}

/**
 * Used only while no results are stored. Without a finisher it shows a waiting notice, so the list
 * below is never drawn empty.
 */
function Finishers({ results }: { results: ClubResults }) {
  const { finishers, prizes, bounties, hasKnockouts, ratingOf } = results
  if (!finishers.length)
    return (
      <EmptyState
        icon={Hourglass}
        title="Турнир ещё не завершён"
        text="Здесь появятся места, как только выбудет первый игрок"
      />
    )
  return (
    <RowList rows={finishers}>
      {(entry) => {
        const place = getPlace(entry)
        // Prizes are matched by place number, not by position in the array. If only places 1 and 2
        // are paid, the entry in place 3 finds nothing and its row has no figure.
        const prize = prizes.find((one) => one.place === place)
        // Bounties are keyed by player id, and a player without any may be missing from the map,
        // hence the check on won before its knockouts are read.
        const won = bounties.get(entry.player_id)
        return (
          <Row
            key={entry.id}
            leading={
              <>
                <PlaceBadge place={place} />
                <PlayerAvatar player={entry.player} />
              </>
            }
            title={entry.player?.name ?? 'Игрок'}
            caption={
              <>
                <span>{formatRps(ratingOf(entry))}</span>
                {reentryCount(entry) > 0 && <span>+{reentryCount(entry)} RE</span>}
                {hasKnockouts && won && won.knockouts > 0 && <span>{describeKnockouts(won)}</span>}
              </>
            }
            figure={prize && `${formatSigned(prize.rps_points)} RPS`}
          />
        )
      }}
    </RowList>
  )
}
