import { useNavigate } from 'react-router'
import { mayGo } from '@/ui/dialogs/unsaved-work.ts'
import { toast } from '@/ui/feedback/toast.ts'

const WIDTH = 420
const HEIGHT = 900

const PREFIX = 'poker_table_'

/** Whether this window was opened for a table. */
export const isTableWindow = () => window.name.startsWith(PREFIX)

/** After the game that is played there now: whoever opens another one elsewhere doesn't take it away. */
export function nameTableWindow(game: string) {
  if (isTableWindow()) window.name = PREFIX + game
}

/** A window of its own for each tournament and each cash table, in the middle of this one. */
function openWindow(name: string, address: string) {
  const { screenX, screenY, outerWidth, outerHeight } = window
  const place = {
    width: WIDTH,
    height: HEIGHT,
    left: Math.round(screenX + (outerWidth - WIDTH) / 2),
    top: Math.round(screenY + (outerHeight - HEIGHT) / 2),
    resizable: 'yes',
    scrollbars: 'no',
    toolbar: 'no',
    menubar: 'no',
    location: 'no',
    status: 'no',
  }
  const features = Object.entries(place).map((feature) => feature.join('='))
  const opened = window.open('', PREFIX + name, features.join(','))
  // Where the table is open already nobody is disturbed in his hand.
  if (opened && opened.location.pathname !== address) opened.location.assign(address)
  return opened
}

/**
 * A tournament's table is named with the tournament, which keeps its window when it moves a player. False where the player
 * stays at the table that he would leave for it.
 */
export type OpenTable = (tableId: string, tournamentId?: string) => Promise<boolean>

/** Phones show a table in this window; so does a browser that refuses another. */
export function useOpenTable(inOwnWindow: boolean): OpenTable {
  const navigate = useNavigate()
  return async (tableId, tournamentId = tableId) => {
    const address = `/table/${tableId}`
    if (inOwnWindow) {
      const opened = openWindow(tournamentId, address)
      if (opened) {
        opened.focus()
        toast.success('Стол открыт в новом окне')
        return true
      }
      toast.warning('Popup заблокирован. Разрешите всплывающие окна.', 'Пока стол открыт в этом окне')
    }
    const isGoing = await mayGo()
    if (isGoing) navigate(address)
    return isGoing
  }
}
