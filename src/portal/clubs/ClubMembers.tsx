/*
 * Lists a club's members and lengthens the list on demand. The limit is the only state: pressing
 * the button raises it, the query is asked again with the new limit, and the rows are drawn from
 * its answer.
 */
import { Button } from '@mantine/core'
import { useState } from 'react'
import { withMore } from '@/core/backend/all-rows.ts'
import { isClanRole } from '@/player/family/family.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { RatingName } from '@/player/RatingName.tsx'
import { ClanRoleBadge } from '@/profile/family/ClanRoleBadge.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './ClubMembers.module.css'
import { MEMBERS_PAGE, useMembers } from './queries.ts'

/** Who plays in a club; a long list comes in parts. */
export function ClubMembers({ clubId, count }: { clubId: string; count: number }) {
  const [limit, setLimit] = useState(MEMBERS_PAGE)
  // The limit is an upper bound for the whole list and not the number of a page, so the rows are
  // replaced by a longer answer and nothing has to be joined here.
  const query = useMembers(clubId, limit)
  // The button stays while the club's count exceeds the rows shown: 50 members with 20 rows keep
  // it, 50 with 50 remove it. It shows a loader while the rows are placeholder data. A role that
  // isClanRole doesn't accept is shown as 'soldier'.
  return (
    <section>
      <SectionHeading
        level={3}
        title={`Участники · ${formatNumber(count)}`}
        caption={<RatingName rating="earned">Рейтинг</RatingName>}
      />
      <QueryState query={query} waiting={<WaitingRows count={3} />}>
        {(members) => (
          <div className={classes.members}>
            <RowList rows={members}>
              {({ id, player, hierarchy_role: role }) => (
                <Row
                  key={id}
                  leading={<PlayerAvatar player={player} />}
                  title={player.name}
                  caption={<ClanRoleBadge role={isClanRole(role) ? role : 'soldier'} />}
                  figure={formatNumber(player.elo_rating)}
                />
              )}
            </RowList>
            {count > members.length && (
              <Button
                variant="default"
                fullWidth
                loading={query.isPlaceholderData}
                onClick={() => setLimit(withMore(limit))}
              >
                Показать ещё
              </Button>
            )}
          </div>
        )}
      </QueryState>
    </section>
  )
}
