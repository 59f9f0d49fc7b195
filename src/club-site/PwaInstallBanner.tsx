import { Button, CloseButton } from '@mantine/core'
import { Download } from 'lucide-react'
import { useInstallation } from '@/core/device/installation.ts'
import { CookieNotice, useCookieNotice } from '@/core/shell/notices/CookieNotice.tsx'
import classes from './PwaInstallBanner.module.css'

interface PwaInstallBannerProps {
  clubName: string
  /** The club may do without it. */
  bannerEnabled?: boolean
}

/** Apple's browsers install a page by hand only. */
const isApple = () => /iphone|ipad|ipod/i.test(navigator.userAgent)

/** Invites to keep the club on the phone. Once closed it stays away. */
export function PwaInstallBanner({ clubName, bannerEnabled = true }: PwaInstallBannerProps) {
  const { installed, dismissed, canInstall, install, dismiss } = useInstallation(
    `pwa-dismissed-${clubName}`,
    Boolean,
  )
  // The notice about cookies takes the same place, and goes first.
  if (useCookieNotice()) return <CookieNotice />
  if (!bannerEnabled || installed || dismissed || !(canInstall || isApple())) return null
  return (
    <aside className={classes.banner}>
      <Download size={22} aria-hidden />
      <p>
        <strong>Установить {clubName}</strong>
        <span>{canInstall ? 'Добавить на главный экран' : 'Нажмите «Поделиться» → «На экран Домой»'}</span>
      </p>
      {canInstall && (
        <Button size="sm" onClick={install}>
          Установить
        </Button>
      )}
      <CloseButton aria-label="Закрыть" size={44} iconSize={20} onClick={dismiss} />
    </aside>
  )
}
