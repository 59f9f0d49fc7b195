/*
 * Wires the application together: it claims the single instance, registers the listeners of the
 * app and, once the system is ready, answers pages, opens the main window and puts up the tray.
 * Two variables are shared by these steps: the current main window, which is undefined while there
 * is none, and the flag that says the application is leaving. Outside macOS, closing the main
 * window just hides it until that flag is set, so each way out has to set it before windows close.
 */
import { join } from 'node:path'
import { backendHost, timerAddress } from './addresses.ts'
import type { AppWindow, Contents, MenuItem, Runtime } from './runtime.ts'
import { APP_NAME, DEV_URL, PROD_URL } from './settings.ts'
import { createUpdates } from './updates.ts'
import { createWindows } from './windows.ts'

const FIRST_UPDATE_CHECK_MS = 10_000
/**
 * Platforms without an entry, such as linux, take icon.png.
 */
const ICONS: Record<string, string> = { win32: 'icon.ico', darwin: 'icon.icns' }

/** The desktop application: one main window that hides in the tray, timers in full screen, updates. */
export function startShell(runtime: Runtime) {
  const { app, ipcMain, platform } = runtime
  const site = app.isPackaged ? PROD_URL : DEV_URL
  const icon = join(runtime.icons, ICONS[platform] ?? 'icon.png')
  const windows = createWindows(runtime, icon)
  let mainWindow: AppWindow | undefined
  let isQuitting = false

  const updates = createUpdates(runtime, {
    // Passed as a function because the window can be closed and opened anew after this call.
    mainWindow: () => mainWindow,
    beforeQuit: () => {
      // Has to happen before the updater restarts the application, or the close handler would hide
      // the window and hold the restart up.
      isQuitting = true
    },
  })

  function openMainWindow() {
    const window = windows.openMain(site)
    mainWindow = window
    // The window is created with show: false and appears once it has something to paint, which
    // avoids an empty frame.
    window.on('ready-to-show', () => {
      window.show()
      window.focus()
    })
    window.on('close', (event: { preventDefault(): void }) => {
      if (isQuitting || platform === 'darwin') return
      event.preventDefault()
      window.hide()
    })
    window.on('closed', () => {
      mainWindow = undefined
    })
    // JSON.stringify turns the version into a quoted literal, so 1.2.3 becomes "1.2.3" in the
    // script. Each load starts with fresh globals, so the marks are set after every one.
    const marks = `window.__DESKTOP_SHELL__ = true; window.__DESKTOP_SHELL_VERSION__ = ${JSON.stringify(app.getVersion())}`
    window.webContents.on('did-finish-load', () =>
      window.webContents.executeJavaScript(marks).catch(() => {}),
    )
  }

  function showMainWindow() {
    if (!mainWindow) return openMainWindow()
    if (mainWindow.isMinimized()) mainWindow.restore()
    mainWindow.show()
    mainWindow.focus()
  }

  function quit() {
    isQuitting = true
    app.quit()
  }

  function createTray() {
    const picture = runtime.nativeImage.createFromPath(icon).resize({ width: 16, height: 16 })
    const tray = new runtime.Tray(picture as never)
    const separator: MenuItem = { type: 'separator' }
    const items: MenuItem[] = [
      { label: `Открыть ${APP_NAME}`, click: showMainWindow },
      separator,
      ...(updates.isOffered ? [{ label: 'Проверить обновления', click: updates.check }, separator] : []),
      { label: 'Выход', click: quit },
    ]
    tray.setToolTip(APP_NAME)
    tray.setContextMenu(runtime.Menu.buildFromTemplate(items) as never)
    tray.on('click', () => (mainWindow?.isVisible() ? mainWindow.focus() : showMainWindow()))
    return tray
  }

  function answerPages() {
    ipcMain.handle('app:getInfo', () => ({ version: app.getVersion(), platform, isPackaged: app.isPackaged }))
    // Both outcomes of the lookup become a value, so the page gets false for a failed lookup, not
    // an error.
    ipcMain.handle('app:isOnline', () =>
      runtime.lookup(backendHost).then(
        () => true,
        () => false,
      ),
    )
    ipcMain.on('window:minimize', () => mainWindow?.minimize())
    ipcMain.on('window:maximize', () =>
      mainWindow?.isMaximized() ? mainWindow.restore() : mainWindow?.maximize(),
    )
    // Passes through the close handler above, so outside macOS this hides the window too.
    ipcMain.on('window:close', () => mainWindow?.close())
    ipcMain.on('timer:openFullscreen', (_: unknown, tournamentId: string) =>
      windows.openTimer(timerAddress(site, tournamentId)),
    )
  }

  // Another instance already runs: leave before any listener or window exists. That instance gets
  // second-instance and shows its window.
  if (!app.requestSingleInstanceLock()) return app.quit()
  app.on('second-instance', showMainWindow)
  // Registered before any window is created, so that the main window's contents are guarded as
  // well.
  app.on('web-contents-created', (_: unknown, contents: Contents) => windows.guard(contents))
  app.on('before-quit', () => {
    isQuitting = true
  })
  // With a listener in place Electron no longer quits by itself; on macOS the application stays
  // without windows until activate opens one.
  app.on('window-all-closed', () => {
    if (platform !== 'darwin') app.quit()
  })
  app.whenReady().then(() => {
    // Comes before the window, so that the first messages of its page find their handlers.
    answerPages()
    openMainWindow()
    // A tray icon that nothing holds on to disappears.
    const tray = createTray()
    // Mentioning tray here keeps it referenced for as long as the listener exists.
    app.on('activate', () => tray && showMainWindow())
    setTimeout(updates.check, FIRST_UPDATE_CHECK_MS)
  })
}
