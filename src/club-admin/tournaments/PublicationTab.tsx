/*
 * Hands the club's tournaments to the publication manager, with the right to change all of them
 * for an admin only.
 */
import { Stack } from '@mantine/core'
import { TournamentPublicationManager } from '@/tournament/results/publication/TournamentPublicationManager.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useOpenClub } from '../club-context.tsx'
import type { ClubPanel } from '../panel.ts'
import { useClubTournamentList } from '../queries.ts'

export default function PublicationTab({ clubId }: ClubPanel) {
  const { isAdmin } = useOpenClub()
  const list = useClubTournamentList(clubId)
  // An empty list still counts as read and reaches the manager; only missing data shows the
  // heading with the query's state.
  return list.data ? (
    <TournamentPublicationManager tournaments={list.data} clubId={clubId} canChangeAll={isAdmin} />
  ) : (
    <Stack gap="lg">
      <SectionHeading level={1} title="Управление публикацией" />
      <Unread query={list} />
    </Stack>
  )
}
