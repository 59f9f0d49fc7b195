/*
 * Drives startShell with a runtime made of event emitters and spies, so no real window, dialog or
 * browser is opened. A test emits what the system or a page would, or picks a tray item by its
 * label, and then reads the state of the windows and the calls that the spies recorded. The two
 * variables for packaging and platform are read while start runs, so a test has to set them before
 * it calls started. Time is faked, which lets the delayed update check run at once.
 */
import { EventEmitter } from 'node:events'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { MenuItem, Runtime, WindowOptions } from './runtime.ts'
import { PROD_URL } from './settings.ts'
import { startShell } from './shell.ts'

type OpenHandler = (request: { url: string }) => { action: string }

class StandInContents extends EventEmitter {
  sent: unknown[][] = []
  decideOpening: OpenHandler = () => ({ action: 'deny' })
  mayUse = (
    _contents: unknown,
    _permission: string,
    _answer: (is: boolean) => void,
    _request: { requestingUrl: string },
  ) => {}
  /**
   * The shell hands its permission decision to the session; keeping it in mayUse lets a test put a
   * request to it directly.
   */
  session = {
    setPermissionRequestHandler: (decide: StandInContents['mayUse']) => {
      this.mayUse = decide
    },
  }
  getURL = () => `${PROD_URL}/vovivudu`
  send = (...message: unknown[]) => this.sent.push(message)
  executeJavaScript = async () => {}
  setWindowOpenHandler(decide: OpenHandler) {
    this.decideOpening = decide
  }
}

/**
 * Read anew by each call of start, and set back before each test because the update cases change
 * both.
 */
let isPackaged = true
let platform = 'win32'

function start() {
  const windows: StandInWindow[] = []
  const app = Object.assign(new EventEmitter(), {
    isPackaged,
    getVersion: () => '1.2.3',
    requestSingleInstanceLock: () => true,
    whenReady: async () => {},
    quit: vi.fn(() => {
      app.emit('before-quit')
      for (const window of windows) window.close()
    }),
  })

  // Declared inside start because its constructor needs this run's windows and app.
  class StandInWindow extends EventEmitter {
    webContents = new StandInContents()
    address = ''
    isOpen = true
    isShown = false
    /**
     * A hidden window counts as minimized here, so showing it again also passes through restore.
     */
    isMinimized = () => !this.isShown
    isMaximized = () => false
    isVisible = () => this.isShown
    restore = () => {}
    focus = () => {}
    minimize = this.hide
    maximize = () => {}
    constructor(readonly options: WindowOptions) {
      super()
      windows.push(this)
      // Emitted from the constructor, so guard has put its handlers on the contents before the
      // shell asks the window to load an address.
      app.emit('web-contents-created', {}, this.webContents)
    }
    async loadURL(address: string) {
      this.address = address
    }
    show() {
      this.isShown = true
    }
    hide() {
      this.isShown = false
    }
    close() {
      // The close goes through unless a listener calls preventDefault. With one call recorded the
      // window stays open, with none isOpen becomes false.
      const preventDefault = vi.fn()
      this.emit('close', { preventDefault })
      this.isOpen = preventDefault.mock.calls.length > 0
    }
  }

  const updater = Object.assign(new EventEmitter(), {
    autoDownload: false,
    autoInstallOnAppQuit: false,
    checkForUpdates: vi.fn(async () => {}),
    quitAndInstall: vi.fn(),
  })
  const messages = new EventEmitter()
  const menu: MenuItem[] = []
  const openExternal = vi.fn(async (_address: string) => {})
  // Answers with button 0, the one that restarts, so an offered update goes straight on to
  // quitAndInstall.
  const showMessageBox = vi.fn(async () => ({ response: 0 }))
  const runtime: Runtime = {
    app,
    updater,
    platform,
    BrowserWindow: StandInWindow,
    Menu: { buildFromTemplate: (items) => menu.push(...items) },
    Tray: class extends EventEmitter {
      setToolTip() {}
      setContextMenu() {}
    },
    nativeImage: { createFromPath: () => ({ resize: () => ({}) }) },
    ipcMain: Object.assign(messages, { handle() {} }),
    shell: { openExternal },
    dialog: { showMessageBox },
    lookup: async () => {},
    icons: '',
    bridge: 'bridge.cjs',
  }
  startShell(runtime)
  // Clicks the tray items with this label. The check for a label passes over separators, and a
  // label that is not in the menu clicks nothing.
  const choose = (label: string) => {
    for (const item of menu) if ('label' in item && item.label === label) item.click()
  }
  return { app, updater, messages, windows, choose, openExternal, showMessageBox }
}

async function started() {
  const shell = start()
  // Moves no time forward, but lets the pending promises settle: the shell opens its window in a
  // callback of whenReady, which has not run yet when start returns.
  await vi.advanceTimersByTimeAsync(0)
  const [main] = shell.windows
  if (!main) throw new Error('no window was opened')
  return { ...shell, main }
}

beforeEach(() => {
  vi.useFakeTimers()
  isPackaged = true
  platform = 'win32'
})

it('hides the main window when it is closed, until the application is left', async () => {
  const { main, app, choose } = await started()
  main.emit('ready-to-show')
  main.close()
  expect([main.isOpen, main.isShown]).toEqual([true, false])
  // A second start of the application brings back the hidden window instead of opening another.
  app.emit('second-instance')
  expect(main.isShown).toBe(true)
  // The same close that was held back above goes through now, because leaving sets the flag before
  // the windows are closed.
  choose('Выход')
  expect(main.isOpen).toBe(false)
})

describe('pages', () => {
  it('reach nothing of the computer', async () => {
    const { main, messages, windows } = await started()
    // The ampersand shows that the id is encoded: unencoded, a&b would end the parameter after the
    // a.
    messages.emit('timer:openFullscreen', {}, 'a&b')
    expect(windows[1]?.address).toBe(`${PROD_URL}/external-timer?tournamentId=a%26b`)
    for (const { options } of [main, windows[1] ?? main])
      expect(options.webPreferences).toMatchObject({
        contextIsolation: true,
        sandbox: true,
        nodeIntegration: false,
        webSecurity: true,
      })
    // Collects the answers in the order of the questions: the site's own page gets the media
    // permission, a foreign one does not, and openExternal is refused even to the site's own page.
    const granted: boolean[] = []
    const ask = (permission: string, requestingUrl: string) =>
      main.webContents.mayUse({}, permission, (is) => granted.push(is), { requestingUrl })
    ask('media', `${PROD_URL}/`)
    ask('media', 'https://elsewhere.example/')
    ask('openExternal', `${PROD_URL}/`)
    expect(granted).toEqual([true, false, false])
  })

  // The addresses below vary this host by scheme, suffix and subdomain, since a comparison that
  // looked just at how an address begins or ends would take some of them for the site itself.
  const host = new URL(PROD_URL).host
  it.each([
    [`${PROD_URL}/auth`, 'stays'],
    ['http://localhost:8080/', 'stays'],
    [`http://${host}/auth`, 'opens outside'],
    [`https://${host}.elsewhere.example/`, 'opens outside'],
    [`https://x.${host}/`, 'opens outside'],
    ['tg://resolve?domain=club', 'opens outside'],
    ['file:///etc/passwd', 'is ignored'],
    ['ms-msdt:/id', 'is ignored'],
  ])('that lead to %s: it %s', async (url, outcome) => {
    const { main, openExternal } = await started()
    const preventDefault = vi.fn()
    main.webContents.emit('will-navigate', { preventDefault, url, isMainFrame: true })
    // An ignored address is prevented as well; what sets it apart from one that opens outside is
    // that openExternal gets no call.
    expect(preventDefault).toHaveBeenCalledTimes(outcome === 'stays' ? 0 : 1)
    expect(openExternal.mock.calls).toEqual(outcome === 'opens outside' ? [[url]] : [])
  })

  it('open their own timer in a window, anything else in the browser', async () => {
    const { main, openExternal } = await started()
    const open = (url: string) => main.webContents.decideOpening({ url }).action
    // Has the path and query of a real timer, so the host alone has to decide against it.
    const foreign = 'https://elsewhere.example/external-timer?tournamentId=1'
    expect(open(`${PROD_URL}/external-timer?tournamentId=1`)).toBe('allow')
    expect([open(foreign), open(`${PROD_URL}/terms`)]).toEqual(['deny', 'deny'])
    expect(openExternal.mock.calls).toEqual([[foreign], [`${PROD_URL}/terms`]])
  })
})

describe('updates', () => {
  it('ask once for a restart, however often somebody looked for them', async () => {
    const { main, updater, choose, showMessageBox } = await started()
    await vi.advanceTimersByTimeAsync(10_000)
    choose('Проверить обновления')
    choose('Проверить обновления')
    // One check comes from the timer after ten seconds and two from the menu.
    expect(updater.checkForUpdates).toHaveBeenCalledTimes(3)
    updater.emit('update-downloaded', { version: '2.0.0' })
    // Arrives while the first question is still unanswered, so it must not open a second one.
    updater.emit('update-downloaded', { version: '2.0.0' })
    await vi.advanceTimersByTimeAsync(0)
    expect(showMessageBox).toHaveBeenCalledOnce()
    expect(updater.quitAndInstall).toHaveBeenCalledOnce()
    main.close()
    expect(main.isOpen).toBe(false)
  })

  it.each([
    ['in development', false, 'win32'],
    ['where packages carry no signature', true, 'linux'],
  ])('are not looked for %s', async (_, packaged, system) => {
    isPackaged = packaged
    platform = system
    const { updater } = await started()
    // Lets the timer of the first check run out, as it is set here too; the check itself then has
    // to return without asking the updater.
    await vi.advanceTimersByTimeAsync(10_000)
    expect(updater.checkForUpdates).not.toHaveBeenCalled()
  })
})
