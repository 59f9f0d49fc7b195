/*
 * Hands Electron's objects, the updater and the paths to `startShell`. Icons come from the
 * resources folder once packaged, and from `public` when run from the sources.
 */
import { lookup } from 'node:dns/promises'
import { join } from 'node:path'
import { app, BrowserWindow, dialog, ipcMain, Menu, nativeImage, shell, Tray } from 'electron'
import updates from 'electron-updater'
import { startShell } from './shell.ts'

const here = import.meta.dirname

startShell({
  app,
  BrowserWindow,
  dialog,
  ipcMain,
  Menu,
  nativeImage,
  shell,
  Tray,
  updater: updates.autoUpdater,
  lookup,
  platform: process.platform,
  icons: app.isPackaged ? join(process.resourcesPath, 'icons') : join(here, '../../public'),
  bridge: join(here, 'bridge.cjs'),
})
