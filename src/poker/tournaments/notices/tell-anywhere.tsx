import { notifications } from '@mantine/notifications'
import { serviceWorkers } from '@/core/device/service-workers.ts'
import { ToastText } from '@/ui/feedback/ToastText.tsx'

interface Told {
  id: string
  title: string
  text: string
  /** On the button that leads there, and where that is. */
  way: string
  address: string
  /** False where he stays after all: then it stays, too. */
  onWay: () => Promise<boolean>
  onRead: () => void
  /** Nobody misses anything if it goes once it could be read. */
  isPassing: boolean
}

const PASSING_MS = 12_000

/** A tab in the background says so in its title, until somebody looks at it. */
function callInTitle(text: string) {
  if (!document.hidden) return () => {}
  const call = `🔔 ${text} · `
  document.title = call + document.title
  const end = () => {
    document.removeEventListener('visibilitychange', end)
    document.title = document.title.replace(call, '')
  }
  document.addEventListener('visibilitychange', end)
  return end
}

/** To whoever looks at something else than this browser, where he has allowed it. */
async function callOutside({ id, title, text, address }: Told) {
  if (!document.hidden || globalThis.Notification?.permission !== 'granted') return
  const worker = await serviceWorkers()?.ready
  await worker?.showNotification(title, { body: text, icon: '/pwa-192.png', tag: id, data: { url: address } })
}

/** Stays on every page until it is answered, passes, or is taken back by a call of the result. */
export function tellAnywhere(told: Told): () => void {
  const { id, title, text, way, onWay, onRead, isPassing } = told
  let isTakenBack = false
  const accept = async () => {
    if (await onWay()) notifications.hide(id)
  }
  notifications.show({
    id,
    color: 'accent',
    autoClose: isPassing && !document.hidden && PASSING_MS,
    withBorder: true,
    message: <ToastText title={title} text={text} offer={{ label: way, accept }} />,
    onClose: () => isTakenBack || onRead(),
  })
  const endCall = callInTitle(title)
  callOutside(told).catch(() => {})
  return () => {
    isTakenBack = true
    endCall()
    notifications.hide(id)
  }
}
