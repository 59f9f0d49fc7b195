import { Stack } from '@mantine/core'
import { comparePlay } from '@/tournament/record/play-order.ts'
import { TournamentPublicationManager } from '@/tournament/results/publication/TournamentPublicationManager.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useClubTournamentList } from '../queries.ts'
import type { ClubPanel } from '../tabs.ts'

export default function PublicationTab({ clubId }: ClubPanel) {
  const list = useClubTournamentList(clubId)
  return list.data ? (
    <TournamentPublicationManager tournaments={list.data.toSorted(comparePlay())} clubId={clubId} />
  ) : (
    <Stack gap="lg">
      <SectionHeading level={1} title="Управление публикацией" />
      <Unread query={list} />
    </Stack>
  )
}
