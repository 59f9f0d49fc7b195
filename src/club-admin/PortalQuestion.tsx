import { Button, Group, Text } from '@mantine/core'
import { useEffect, useState } from 'react'
import { updateClub } from '@/club/update-club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { useOpenClub } from './club-context.tsx'

const readPublished = (clubId: string) =>
  unwrap(
    backendClient.from('tournaments').select('id').eq('clan_id', clubId).eq('is_published', true).limit(1),
  )

/** Clubs whose staff have been told since the page was loaded. */
const told = new Set<string>()

/**
 * A club starts hidden, and whoever publishes its first tournament, whichever way, expects the city to see it. So its owner
 * is asked then, until he has chosen; later he decides in the settings.
 */
export function PortalQuestion() {
  const { club, isOwner } = useOpenClub()
  const { user } = useAuth()
  // Nor does the platform's administrator decide it in passing.
  const isHead = isOwner && club.owner_id === user?.id
  const isUndecided = !club.is_public && !club.has_chosen_visibility
  const { data: published } = useLiveQuery({
    queryKey: ['club', club.id, 'published'],
    queryFn: () => readPublished(club.id),
    enabled: isUndecided,
    follows: `club:${club.id}:tournaments`,
  })
  const [decide, isDeciding] = useWrite(
    async (is_public: boolean) => {
      await updateClub(club.id, { is_public })
      return is_public
    },
    {
      done: (isPublic) => (isPublic ? 'Клуб и его турниры видны в афише' : 'Клуб остаётся скрытым'),
      failed: 'Ошибка при изменении видимости',
      reloads: [USER_CLUB_KEY],
    },
  )
  const [isPutOff, setPutOff] = useState(false)
  const isDue = isUndecided && Boolean(published?.length)
  useEffect(() => {
    if (!isDue || isOwner || told.has(club.id)) return
    told.add(club.id)
    toast.info('Клуб скрыт из общей афиши', 'Показать его и турниры может владелец')
  }, [isDue, isOwner, club.id])
  return (
    <Modal
      opened={isDue && isHead && !isPutOff}
      onClose={() => setPutOff(true)}
      title="Показать клуб в общей афише?"
      size="sm"
    >
      <Text c="dimmed" mb="lg">
        Турнир опубликован, но клуб скрыт: в афише, каталоге и на карте его никто не увидит. Изменить решение
        можно в настройках клуба.
      </Text>
      <Group gap="sm" justify="end">
        <Button variant="default" disabled={isDeciding} onClick={() => decide(false)}>
          Оставить скрытым
        </Button>
        <Button data-autofocus loading={isDeciding} onClick={() => decide(true)}>
          Показать
        </Button>
      </Group>
    </Modal>
  )
}
