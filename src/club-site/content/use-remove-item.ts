import { clubContentKey } from '@/club/content.ts'
import { useRemoval } from '@/core/writing/use-removal.ts'

/** Takes an item of the club's texts away. */
export const useRemoveItem = (clubId: string, done = 'Удалено') =>
  useRemoval('club_content', { reloads: [clubContentKey(clubId)], done, failed: 'Ошибка удаления' })
