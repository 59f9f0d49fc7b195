import { clubContentKey, deleteClubContent } from '@/club/content.ts'
import { useWrite } from '@/core/writing/use-write.ts'

/** Takes an item of the club's texts away for good. */
export const useRemoveItem = (clubId: string, done = 'Удалено') =>
  useWrite(({ id }: { id: string }) => deleteClubContent(id), {
    reloads: [clubContentKey(clubId)],
    done,
    failed: 'Ошибка удаления',
  })
