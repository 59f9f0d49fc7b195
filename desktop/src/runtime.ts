/**
 * What the shell uses of the desktop runtime, in the runtime's own words: `main.ts` passes the real one,
 * a test its stand-in.
 */
export interface Runtime {
  app: Events & {
    isPackaged: boolean
    getVersion(): string
    /**
     * False means that another instance already holds the lock.
     */
    requestSingleInstanceLock(): boolean
    whenReady(): Promise<unknown>
    quit(): void
  }
  BrowserWindow: new (options: WindowOptions) => AppWindow
  Menu: { buildFromTemplate(items: MenuItem[]): unknown }
  /**
   * `never` as a parameter fits a constructor that takes any kind of icon, so the real class and a
   * simple one both match; the caller has to cast what it passes.
   */
  Tray: new (icon: never) => AppTray
  nativeImage: { createFromPath(path: string): { resize(size: { width: number; height: number }): unknown } }
  /**
   * What `answer` returns goes back to the page that called `invoke` on the same channel.
   */
  ipcMain: Events & { handle(channel: string, answer: () => unknown): void }
  shell: { openExternal(address: string): Promise<void> }
  /**
   * `response` is the place of the pressed button in `buttons`, counted from 0.
   */
  dialog: { showMessageBox(question: Question): Promise<{ response: number }> }
  updater: Events & {
    autoDownload: boolean
    autoInstallOnAppQuit: boolean
    checkForUpdates(): Promise<unknown>
    quitAndInstall(): void
  }
  /**
   * Rejects when the name cannot be resolved.
   */
  lookup(host: string): Promise<unknown>
  platform: string
  /** The folder with the application's icons. */
  icons: string
  /** The script that runs before each page. */
  bridge: string
}

export interface Events {
  // biome-ignore lint/suspicious/noExplicitAny: each event has values of its own
  on(event: string, listener: (...values: any[]) => void): unknown
}

export interface WindowOptions {
  width: number
  height: number
  minWidth?: number
  minHeight?: number
  title: string
  icon: string
  backgroundColor?: string
  /**
   * With false the window is made hidden, until `show()` is called.
   */
  show?: boolean
  fullscreen?: boolean
  autoHideMenuBar?: boolean
  titleBarStyle?: 'default' | 'hiddenInset'
  webPreferences: {
    preload: string
    /**
     * `contextBridge`, which the bridge script uses, works only with this on.
     */
    contextIsolation: boolean
    sandbox: boolean
    nodeIntegration: boolean
    webSecurity: boolean
    /**
     * Names the session that holds cookies and storage; windows with the same name share it.
     */
    partition?: string
  }
}

export interface Contents extends Events {
  getURL(): string
  send(channel: string, ...values: unknown[]): void
  executeJavaScript(code: string): Promise<unknown>
  setWindowOpenHandler(decide: (request: { url: string }) => WindowDecision): void
  session: {
    setPermissionRequestHandler(
      decide: (
        contents: unknown,
        permission: string,
        answer: (isGranted: boolean) => void,
        request: { requestingUrl: string },
      ) => void,
    ): void
  }
}

/**
 * Allowing a window means giving its options too, so none opens with settings that nobody chose.
 */
type WindowDecision = { action: 'deny' } | { action: 'allow'; overrideBrowserWindowOptions: WindowOptions }

export interface AppWindow extends Events {
  webContents: Contents
  loadURL(address: string): Promise<void>
  show(): void
  hide(): void
  focus(): void
  close(): void
  minimize(): void
  maximize(): void
  restore(): void
  isVisible(): boolean
  isMinimized(): boolean
  isMaximized(): boolean
}

interface AppTray extends Events {
  setToolTip(text: string): void
  setContextMenu(menu: never): void
}

/**
 * A separator has neither label nor click, so code must tell the two apart before using either.
 */
export type MenuItem = { label: string; click(): void } | { type: 'separator' }

export interface Question {
  type: 'info'
  title: string
  message: string
  buttons: string[]
  /**
   * The `response` when the question is closed without a choice: with two buttons and 1 here,
   * closing counts as the second.
   */
  cancelId: number
}
