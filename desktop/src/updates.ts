import type { AppWindow, Runtime } from './runtime.ts'

interface Update {
  version: string
}

/**
 * New versions come from the address that was built in, and the system installs them only when
 * they carry the signature of the installed one. Packages for Linux have none that could be checked, so there
 * nothing updates by itself.
 */
export function createUpdates(
  { app, updater, dialog, platform }: Runtime,
  { mainWindow, beforeQuit }: { mainWindow(): AppWindow | undefined; beforeQuit(): void },
) {
  let isPrepared = false
  let isAsking = false

  async function offerRestart({ version }: Update) {
    mainWindow()?.webContents.send('update-downloaded', version)
    if (isAsking) return
    isAsking = true
    const { response } = await dialog.showMessageBox({
      type: 'info',
      title: 'Обновление готово',
      message: `Версия ${version} загружена. Перезапустить для установки?`,
      buttons: ['Перезапустить', 'Позже'],
      cancelId: 1,
    })
    isAsking = false
    if (response !== 0) return
    beforeQuit()
    updater.quitAndInstall()
  }

  function prepare() {
    isPrepared = true
    updater.autoDownload = true
    updater.autoInstallOnAppQuit = true
    updater.on('update-available', ({ version }: Update) =>
      mainWindow()?.webContents.send('update-available', version),
    )
    updater.on('update-downloaded', offerRestart)
    updater.on('error', (error: Error) => console.error('Auto-updater error:', error))
  }

  const isOffered = app.isPackaged && platform !== 'linux'
  return {
    isOffered,
    check() {
      if (!isOffered) return
      if (!isPrepared) prepare()
      // The updater tells of a failure by its event as well.
      updater.checkForUpdates().catch(() => {})
    },
  }
}
