import { Laptop, type LucideIcon, Monitor, SquareTerminal } from 'lucide-react'

interface DesktopReleaseInfo {
  version: string
  date: Date | null
}

interface DesktopDownload {
  id: string
  name: string
  icon: LucideIcon
  /** What the installer's file ends in. */
  ext: string
  description: string
  fileName: (version: string) => string
}

export const DESKTOP_DOWNLOADS: readonly DesktopDownload[] = [
  {
    id: 'win',
    name: 'Windows',
    icon: Monitor,
    ext: 'setup.exe',
    description: 'Windows 10/11 (64-bit)',
    fileName: (version) => `Tavrello-Vovivudu-${version}-setup.exe`,
  },
  {
    id: 'mac',
    name: 'macOS',
    icon: Laptop,
    ext: 'dmg',
    description: 'macOS 12+ (Intel & Apple Silicon)',
    fileName: (version) => `Tavrello-Vovivudu-${version}.dmg`,
  },
  {
    id: 'linux',
    name: 'Linux',
    icon: SquareTerminal,
    ext: 'AppImage',
    description: 'Ubuntu / Debian / Fedora',
    fileName: (version) => `Tavrello-Vovivudu-${version}.AppImage`,
  },
]

/** It becomes part of an address. */
const VERSION = /^\d+(\.\d+)*(-[\w.]+)?$/

/** What the description of the newest release says; null for anything else that may stand in its place. */
export function readRelease(description: unknown): DesktopReleaseInfo | null {
  const { version, date } = Object(description)
  if (typeof version !== 'string' || !VERSION.test(version)) return null
  const released = new Date(typeof date === 'string' ? date : Number.NaN)
  return { version, date: Number.isNaN(released.getTime()) ? null : released }
}
