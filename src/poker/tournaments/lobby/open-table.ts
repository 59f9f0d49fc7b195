import { useNavigate } from 'react-router'
import { toast } from '@/ui/feedback/toast.ts'

const WIDTH = 420
const HEIGHT = 900

/** A window of its own for each table, in the middle of this one; opened again, it is the same. */
function openWindow(tableId: string) {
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
  return window.open(`/table/${tableId}`, `poker_table_${tableId}`, features.join(','))
}

/** Phones show a table in this window; so does a browser that refuses another. */
export function useOpenTable(inOwnWindow: boolean) {
  const navigate = useNavigate()
  return (tableId: string) => {
    if (inOwnWindow) {
      const opened = openWindow(tableId)
      if (opened) {
        opened.focus()
        return toast.success('Стол открыт в новом окне')
      }
      toast.warning('Popup заблокирован. Разрешите всплывающие окна.', 'Пока стол открыт в этом окне')
    }
    navigate(`/table/${tableId}`)
  }
}
