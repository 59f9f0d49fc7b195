import { backendNow } from '@/core/backend/backend-time.ts'
import { nameDay } from '@/tournament/schedule/start-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatTime, PLAYERS } from '@/ui/text/format.ts'

/** Asks while its planned start lies ahead: a tournament that has begun can't go back to taking entries. */
export const askToStart = async (name: string, planned: string | null, entrants: number) =>
  !planned ||
  Date.parse(planned) <= backendNow() ||
  confirm({
    title: 'Запустить турнир сейчас?',
    text: `В «${name}» ${counted(entrants, PLAYERS)}. Начало назначено на ${nameDay(new Date(planned), 'ru', backendNow())}, ${formatTime(planned)}.`,
    action: 'Запустить',
  })
