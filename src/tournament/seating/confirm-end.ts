import { confirm } from '@/ui/confirm.tsx'
import { counted, PLAYERS } from '@/ui/format.ts'
import { isInPlay } from './entries.ts'

/** Asks before a tournament ends. `more` is what else follows from it. */
export function confirmEnd(name: string, entries: readonly { status: string }[], more = '') {
  const left = entries.filter(isInPlay).length
  const places = left > 1 ? `Ещё в игре ${counted(left, PLAYERS)}: места они получат по стекам. ` : ''
  return confirm({
    title: 'Завершить турнир?',
    text: `${places}Продолжить «${name}» будет нельзя. ${more}`.trim(),
    action: 'Завершить',
    danger: true,
  })
}
