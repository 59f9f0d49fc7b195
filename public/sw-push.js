// Shows pushes and opens their pages. Loaded into the caching worker, or registered by itself.

const NOTHING_SAID = 'Новое уведомление'

async function readPush(message) {
  try {
    return message.json()
  } catch {
    return { title: await readSiteName(), body: message?.text() ?? NOTHING_SAID }
  }
}

/** As the site's application is called. */
const readSiteName = () =>
  fetch('/manifest.json')
    .then((answer) => answer.json())
    .then(
      ({ name }) => name,
      () => self.location.hostname,
    )

function show({ title, body, data }) {
  return self.registration.showNotification(title, {
    body,
    icon: '/pwa-192.png',
    badge: '/pwa-192.png',
    vibrate: [100, 50, 100],
    // A newer notification of the same kind takes the place of the older one.
    tag: data?.event || 'default',
    renotify: true,
    data: data ?? {},
    actions: [
      { action: 'open', title: 'Открыть' },
      { action: 'close', title: 'Закрыть' },
    ],
  })
}

function isOnThisSite({ url }) {
  try {
    return new URL(url).origin === self.location.origin
  } catch {
    return false
  }
}

/** Whether something typed would be lost there: then the page asks about it, and goes on by itself. */
const asksFirst = (window, address) =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data }) => resolve(data)
    // Pages that are still loading don't answer.
    setTimeout(resolve, 500, false)
    window.postMessage({ type: 'OPEN_PAGE', address }, [port2])
  })

/** Clubs have domains of their own: an address always belongs to the site that the worker serves. */
async function open(address) {
  const target = new URL(address || '/', self.location.origin).href
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const found = windows.find((window) => isOnThisSite(window) && 'focus' in window)
  if (!found) return self.clients.openWindow(target)
  if (await asksFirst(found, target)) return found.focus()
  try {
    if ('navigate' in found) await found.navigate(target)
  } catch {
    // A page that another worker serves refuses to be led elsewhere.
    return self.clients.openWindow(target)
  }
  return found.focus()
}

async function renew(lost) {
  const subscription = await self.registration.pushManager.subscribe(lost.options)
  for (const client of await self.clients.matchAll()) {
    client.postMessage({ type: 'PUSH_SUBSCRIPTION_CHANGED', subscription: subscription.toJSON() })
  }
}

self.addEventListener('push', (event) => event.waitUntil(readPush(event.data).then(show)))

self.addEventListener('notificationclick', (event) => {
  event.notification.close()
  if (event.action !== 'close') event.waitUntil(open(event.notification.data?.url))
})

self.addEventListener('pushsubscriptionchange', (event) => {
  if (event.oldSubscription) event.waitUntil(renew(event.oldSubscription))
})
