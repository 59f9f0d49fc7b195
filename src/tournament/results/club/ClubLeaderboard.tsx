/*
 * Draws one row per leaderboard item, in the order and with the ranks that results carries, so
 * nothing is sorted here. Status is decided in sequence: a final position of 1 wins over whatever
 * the status says, then eliminated is tested, and everything else counts as still playing. An
 * empty leaderboard gives a notice instead of a list.
 */
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { reentryCount } from '../../record/fields.ts'
import type { ClubResults } from '../club-results.ts'

/** Everybody who entered, by his rating in the club. */
export function ClubLeaderboard({ results }: { results: ClubResults }) {
  // The wanted set is looked up by player id, not entry id, to mark a name with the target sign.
  // The knockout count needs both hasKnockouts and a number above zero, while claimed heads depend
  // on their own count alone and so show up without knockouts too.
  const { leaderboard, wanted, hasKnockouts } = results
  return (
    <>
      <SectionHeading title="Клубный рейтинг участников" caption="RPS клуба" />
      {leaderboard.length ? (
        <RowList rows={leaderboard}>
          {({ entry, rank, rating, knockouts, heads, headRps }) => (
            <Row
              key={entry.id}
              leading={
                <>
                  <PlaceBadge place={rank} />
                  <PlayerAvatar player={entry.player} />
                </>
              }
              title={`${entry.player?.name ?? 'Игрок'}${wanted.has(entry.player_id) ? ' 🎯' : ''}`}
              caption={
                <>
                  <span>
                    {entry.final_position === 1
                      ? 'Победитель'
                      : entry.status === 'eliminated'
                        ? 'Выбыл'
                        : 'Активен'}
                    {reentryCount(entry) > 0 && ` • +${reentryCount(entry)} RE`}
                  </span>
                  {hasKnockouts && knockouts > 0 && <span>🥊{knockouts}</span>}
                  {heads > 0 && (
                    <span>
                      🎯{heads} +{formatNumber(headRps)}
                    </span>
                  )}
                </>
              }
              figure={formatNumber(rating)}
            />
          )}
        </RowList>
      ) : (
        <EmptyState title="Пока никто не зарегистрирован" />
      )}
    </>
  )
}
