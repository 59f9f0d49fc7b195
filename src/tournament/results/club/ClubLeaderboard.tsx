import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { formatNumber } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { reentryCount } from '../../record/fields.ts'
import type { ClubResultsPart } from './ClubTournamentResults.tsx'

/** Everybody who entered, by his rating in the club. */
export function ClubLeaderboard({ results: { leaderboard, wanted }, hasKnockouts }: ClubResultsPart) {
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
