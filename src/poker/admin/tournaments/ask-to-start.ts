import { nameDay } from '@/tournament/schedule/start-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatTime, PLAYERS } from '@/ui/text/format.ts'

/** Asks first: a tournament that has begun can't go back to taking entries. */
export const askToStart = (name: string, planned: string | null, entrants: number) =>
  confirm({
    title: 'Запустить турнир сейчас?',
    text: `В «${name}» ${counted(entrants, PLAYERS)}. ${
      planned
        ? `Начало назначено на ${nameDay(new Date(planned), 'ru')}, ${formatTime(planned)}.`
        : 'Время начала не назначено.'
    }`,
    action: 'Запустить',
  })
