import type { LucideIcon } from 'lucide-react'
import { useSite } from '@/core/site/site.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

interface NavTileButtonProps {
  icon: LucideIcon
  title: string
  description: string
  to: string
}

/** The way to another page of the portal, once that page is there. */
export function NavTileButton({ icon: Icon, title, description, to }: NavTileButtonProps) {
  const { hasScreen } = useSite()
  if (!hasScreen(to)) return null
  return <Card title={title} caption={description} to={to} actions={<Icon size={20} aria-hidden />} />
}
