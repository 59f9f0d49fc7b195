/*
 * Offers a button that brings back the members removed from a club, labelled with their number and
 * the time of removal.
 */
import { Button } from '@mantine/core'
import { Undo2 } from 'lucide-react'
import { removedMembersKey, returnMembers, useRemovedMembers } from '@/club/removed-members.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { counted, formatDateTime, PLAYERS } from '@/ui/text/format.ts'

/** The way back after several were taken out of the club together. */
export function ReturnRemoved({ clubId }: { clubId: string }) {
  const { data: removed } = useRemovedMembers(clubId)
  // No ids are passed, unlike the offer made right after a removal. Reloading the key refreshes
  // what the button is based on.
  const [bringBack, isReturning] = useWrite(() => returnMembers(clubId), {
    done: (count) => [
      'Игроки снова в клубе',
      `Вернулись с прежними показателями: ${counted(count, PLAYERS)}`,
    ],
    failed: 'Не удалось вернуть игроков',
    reloads: [removedMembersKey(clubId)],
  })
  // Nothing is rendered while loading or when there is nobody to bring back.
  if (!removed) return null
  return (
    <Button
      variant="default"
      leftSection={<Undo2 size={18} />}
      disabled={isReturning}
      title={`Убраны из клуба ${formatDateTime(removed.at)}`}
      onClick={bringBack}
    >
      Вернуть убранных ({removed.players})
    </Button>
  )
}
