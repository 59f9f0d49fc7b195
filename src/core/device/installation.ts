import { useEffect, useState } from 'react'
import { backendNow } from '../backend/backend-time.ts'

/** The browser's offer to install the page, which can be taken up once. */
interface InstallPrompt extends Event {
  prompt(): Promise<void>
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>
}

export const isInstalledApp = () =>
  matchMedia('(display-mode: standalone)').matches ||
  Boolean((navigator as { standalone?: boolean }).standalone)

/**
 * The way to install this page as an app. `key` names the invitation, which may be closed for a while; `isQuiet` says
 * whether what is stored of that still holds.
 */
export function useInstallation(key: string, isQuiet: (stored: string | null) => boolean) {
  const [installed, setInstalled] = useState(isInstalledApp)
  const [dismissed, setDismissed] = useState(() => isQuiet(localStorage.getItem(key)))
  const [deferredPrompt, setDeferredPrompt] = useState<InstallPrompt | null>(null)
  const isOffering = !installed && !dismissed

  useEffect(() => {
    if (!isOffering) return
    const keep = (event: Event) => {
      event.preventDefault()
      setDeferredPrompt(event as InstallPrompt)
    }
    const done = () => setInstalled(true)
    window.addEventListener('beforeinstallprompt', keep)
    window.addEventListener('appinstalled', done)
    return () => {
      window.removeEventListener('beforeinstallprompt', keep)
      window.removeEventListener('appinstalled', done)
    }
  }, [isOffering])

  return {
    installed,
    dismissed,
    canInstall: Boolean(deferredPrompt),
    async install() {
      if (!deferredPrompt) return
      setDeferredPrompt(null)
      await deferredPrompt.prompt()
      if ((await deferredPrompt.userChoice).outcome === 'accepted') setInstalled(true)
    },
    dismiss() {
      setDismissed(true)
      localStorage.setItem(key, String(backendNow()))
    },
  }
}
