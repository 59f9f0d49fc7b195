/*
 * Runs before each page and puts `desktopAPI` on its window, turning calls into messages to the
 * main process. Those sent with `invoke` return a promise of the answer; those with `send` return
 * nothing.
 */
import electron = require('electron')

const { contextBridge, ipcRenderer } = electron

type OnVersion = (version: string) => void

const onVersion = (channel: string) => (callback: OnVersion) => {
  // Electron's event object stays behind; the page's callback gets the version alone.
  ipcRenderer.on(channel, (_, version: string) => callback(version))
}

/** All that a page can ask of the computer. */
contextBridge.exposeInMainWorld('desktopAPI', {
  getAppInfo: () => ipcRenderer.invoke('app:getInfo'),
  isOnline: () => ipcRenderer.invoke('app:isOnline'),
  minimize: () => ipcRenderer.send('window:minimize'),
  maximize: () => ipcRenderer.send('window:maximize'),
  close: () => ipcRenderer.send('window:close'),
  openTimerFullscreen: (tournamentId: string) => ipcRenderer.send('timer:openFullscreen', tournamentId),
  onUpdateAvailable: onVersion('update-available'),
  onUpdateDownloaded: onVersion('update-downloaded'),
  platform: process.platform,
  isDesktopShell: true,
})
