import { isKnownPage, isTimer, mayOpenOutside } from './addresses.ts'
import type { AppWindow, Contents, Runtime, WindowOptions } from './runtime.ts'
import { APP_NAME } from './settings.ts'

const RETRY_MS = 5000

/** Why a page did not load when another one was asked for meanwhile. */
const ABORTED = -3

/** The windows of the application. Their pages reach nothing of the computer but the bridge. */
export function createWindows({ BrowserWindow, shell, platform, bridge }: Runtime, icon: string) {
  const webPreferences = {
    preload: bridge,
    contextIsolation: true,
    sandbox: true,
    nodeIntegration: false,
    webSecurity: true,
  }

  const mainOptions: WindowOptions = {
    width: 1400,
    height: 900,
    minWidth: 1024,
    minHeight: 700,
    title: APP_NAME,
    icon,
    backgroundColor: '#0a0a0a',
    show: false,
    titleBarStyle: platform === 'darwin' ? 'hiddenInset' : 'default',
    webPreferences: { ...webPreferences, partition: 'persist:tavrello' },
  }

  const timerOptions: WindowOptions = {
    width: 1920,
    height: 1080,
    title: 'Tournament Timer',
    icon,
    fullscreen: true,
    autoHideMenuBar: true,
    webPreferences,
  }

  function openOutside(address: string) {
    if (mayOpenOutside(address)) shell.openExternal(address).catch(() => {})
  }

  /** Keeps a window on the application's own pages; every other address opens in the system's browser. */
  function guard(contents: Contents) {
    const stay = (event: { preventDefault(): void; url: string; isMainFrame: boolean }) => {
      if (!event.isMainFrame || isKnownPage(event.url)) return
      event.preventDefault()
      openOutside(event.url)
    }
    contents.on('will-navigate', stay)
    contents.on('will-redirect', stay)
    contents.setWindowOpenHandler(({ url }) => {
      if (isTimer(url, contents.getURL()))
        return { action: 'allow', overrideBrowserWindowOptions: timerOptions }
      openOutside(url)
      return { action: 'deny' }
    })
    // The microphone and the like are for the application's pages, not for what they embed.
    contents.session.setPermissionRequestHandler((_, permission, answer, { requestingUrl }) =>
      answer(permission !== 'openExternal' && isKnownPage(requestingUrl)),
    )
  }

  function open(options: WindowOptions, address: string): AppWindow {
    const window = new BrowserWindow(options)
    const load = () => window.loadURL(address).catch(() => {})
    // Without a connection the first start finds nothing to show.
    window.webContents.on(
      'did-fail-load',
      (_: unknown, code: number, _text: string, _url: string, isPage: boolean) => {
        if (isPage && code !== ABORTED) setTimeout(load, RETRY_MS)
      },
    )
    load()
    return window
  }

  return {
    guard,
    openMain: (address: string) => open(mainOptions, address),
    openTimer: (address: string) => open(timerOptions, address),
  }
}
