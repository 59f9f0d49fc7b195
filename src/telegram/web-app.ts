import { giveHapticsBy } from '@/core/device/haptics.ts'
import { shareTextBy } from '@/core/device/share-text.ts'
import { createLogger } from '@/core/logger.ts'
import { BACKEND_URL } from '@/core/site/settings.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'

/** The part of Telegram's object that is used here. Older versions lack some of it, or refuse by throwing. */
interface WebApp {
  initData: string
  isExpanded: boolean
  themeParams: { button_color?: string }
  safeAreaInset?: Insets
  contentSafeAreaInset?: Insets
  ready(): void
  expand(): void
  close(): void
  requestFullscreen(): void
  disableVerticalSwipes(): void
  setHeaderColor(color: string): void
  setBackgroundColor(color: string): void
  BackButton: { show(): void; hide(): void; onClick(work: () => void): void }
  HapticFeedback: { impactOccurred(style: string): void; notificationOccurred(type: string): void }
  openLink(address: string): void
  openTelegramLink(address: string): void
  checkHomeScreenStatus(tell: (status: string) => void): void
  addToHomeScreen(): void
  onEvent(name: string, work: () => void): void
  offEvent(name: string, work: () => void): void
}

type Insets = Record<'top' | 'right' | 'bottom' | 'left', number>

const log = createLogger('TelegramMiniApp')

const SCRIPT = 'https://telegram.org/js/telegram-web-app.js'
/** The page that takes Telegram's place on a machine of one's own calls itself so, and brings its own object. */
const STAND_IN = 'local'
const STAND_IN_SCRIPT = `${BACKEND_URL}/functions/v1/local-telegram?part=script`

/** Where Telegram's own script remembers the launch, too. */
const STORED = '__telegram__initParams'

/** What Telegram passes on in the address that it opens. It is kept, for the first change of tab replaces the address. */
function readLaunch(): Record<string, string | undefined> {
  const given = [...new URLSearchParams(location.search), ...new URLSearchParams(location.hash.slice(1))]
  const fresh = given.filter(([name]) => name.startsWith('tgWebApp'))
  try {
    if (fresh.length) sessionStorage.setItem(STORED, JSON.stringify(Object.fromEntries(fresh)))
    return JSON.parse(sessionStorage.getItem(STORED) ?? '{}')
  } catch {
    return Object.fromEntries(fresh)
  }
}

const launch = readLaunch()

/** Whether Telegram has opened this page; everything here does nothing in an ordinary browser. */
export const isInTelegram = Object.keys(launch).length > 0

const findWebApp = () => (window as { Telegram?: { WebApp?: WebApp } }).Telegram?.WebApp

/** The launch data as Telegram has signed it: who opens the mini app, and when. */
export const getInitDataRaw = () => findWebApp()?.initData || launch.tgWebAppData || undefined

/** Later than that the page would change while somebody uses it. */
const SCRIPT_LIMIT_MS = 8000

/** Telegram hides the page until it has loaded, and its script may be out of reach: so it is fetched after everything else. */
const opened: Promise<WebApp | undefined> = new Promise((resolve) => {
  if (!isInTelegram || findWebApp()) return resolve(findWebApp())
  const fetchScript = () => {
    const script = document.createElement('script')
    script.src = launch.tgWebAppPlatform === STAND_IN ? STAND_IN_SCRIPT : SCRIPT
    script.onload = () => resolve(findWebApp())
    script.onerror = () => resolve(undefined)
    document.head.append(script)
    setTimeout(() => resolve(undefined), SCRIPT_LIMIT_MS)
  }
  if (document.readyState === 'complete') fetchScript()
  else window.addEventListener('load', fetchScript, { once: true })
})

/** Without Telegram's object, or with one that refuses, the page goes on as in a browser. */
async function ask(wish: string, act: (app: WebApp) => void) {
  const app = await opened
  try {
    if (app) act(app)
  } catch (error) {
    log.debug(`${wish} is not available:`, error)
  }
}

const EDGES = ['top', 'right', 'bottom', 'left'] as const

/** Keeps pages clear of what Telegram lays over them: in fullscreen its buttons stand below the phone's camera. */
function keepInsets({ safeAreaInset: device, contentSafeAreaInset: buttons }: WebApp) {
  for (const edge of EDGES) {
    const size = `calc(max(env(safe-area-inset-${edge}), ${device?.[edge] ?? 0}px) + ${buttons?.[edge] ?? 0}px)`
    document.documentElement.style.setProperty(`--sa${edge.charAt(0)}`, size)
  }
}

// The page takes the whole screen, in a frame as dark as itself.
ask('Expanding', (app) => {
  const fill = () => {
    if (!app.isExpanded) return
    app.offEvent('viewportChanged', fill)
    ask('Fullscreen', () => app.requestFullscreen())
  }
  app.onEvent('viewportChanged', fill)
  app.expand()
  fill()
})
// Or a pull at the top of a page would put the mini app away.
ask('Holding the page', (app) => app.disableVerticalSwipes())
ask('The header colour', (app) => app.setHeaderColor('#000000'))
ask('The background colour', (app) => app.setBackgroundColor('#000000'))
ask('The safe area', (app) => {
  const keep = () => keepInsets(app)
  keep()
  for (const change of ['safeAreaChanged', 'contentSafeAreaChanged']) app.onEvent(change, keep)
})
ask('Haptics', ({ HapticFeedback }) =>
  giveHapticsBy((kind) => {
    if (kind === 'error') HapticFeedback.notificationOccurred(kind)
    else HapticFeedback.impactOccurred(kind)
  }),
)
/** What friends are led to: the open club or, over all clubs, the portal. The platform's own front page is for clubs. */
function findSharedPage() {
  const club = new URLSearchParams(location.search).get('club')
  const page = club ? `/club/${encodeURIComponent(club)}` : getSiteAddress('aggregator', '/', location)
  return new URL(page, location.origin).href
}

// The choice of a chat needs an address; it stands above the text.
ask('Sharing', (app) =>
  shareTextBy((text) => {
    const message = new URLSearchParams({ url: findSharedPage(), text })
    app.openTelegramLink(`https://t.me/share/url?${String(message).replaceAll('+', '%20')}`)
  }),
)
ask('The ready signal', (app) => app.ready())

/** The colour that Telegram's own buttons have for this person. Call the result to stop. */
export function followAccent(tell: (color: string | undefined) => void) {
  const read = () => ask('The theme', (app) => tell(app.themeParams.button_color))
  ask('The theme', (app) => app.onEvent('themeChanged', read))
  read()
  return () => {
    ask('The theme', (app) => app.offEvent('themeChanged', read))
  }
}

let back: (() => void) | null = null
ask('The Back button', ({ BackButton }) => BackButton.onClick(() => back?.()))

/** What Telegram's Back button does; without anything it gives way to the one that closes the mini app. */
export function setBack(work: (() => void) | null) {
  back = work
  ask('The Back button', ({ BackButton }) => (back ? BackButton.show() : BackButton.hide()))
}

/** Opens what is no part of the mini app: chats in Telegram, all else in the phone's browser. */
export function openOutside(address: string) {
  const isChat = new URL(address).hostname === 't.me'
  ask('The link', (app) => (isChat ? app.openTelegramLink(address) : app.openLink(address)))
}

export const closeMiniApp = () => ask('Closing', (app) => app.close())

export function askForHomeScreen(tell: (isPossible: boolean) => void) {
  ask('The home screen', (app) =>
    app.checkHomeScreenStatus((status) => tell(status === 'missed' || status === 'unknown')),
  )
}

/** Telegram asks the person first. */
export function addToHomeScreen(done: () => void) {
  ask('The home screen', (app) => {
    app.onEvent('homeScreenAdded', done)
    app.addToHomeScreen()
  })
}
