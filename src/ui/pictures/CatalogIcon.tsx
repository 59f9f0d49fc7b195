import type { LucideIcon } from 'lucide-react'
import { ICON_CATALOG } from './icon-catalog.ts'

interface CatalogIconProps {
  /** As editors have chosen or typed it. */
  name: string
  /** Where the catalogue has no such sign. */
  other: LucideIcon
}

export default function CatalogIcon({ name, other }: CatalogIconProps) {
  const Icon = ICON_CATALOG.find((one) => one.name === name)?.icon ?? other
  return <Icon size={20} aria-hidden />
}
