import { ChevronRight, type LucideIcon } from 'lucide-react'
import { Link } from 'react-router'
import classes from './SectionHeader.module.css'

interface SectionHeaderProps {
  label: string
  /** The colour of the bar before the label. */
  accent?: string
  /** Leads to the whole list. */
  to?: string
  icon?: LucideIcon
}

/** The title of a section of a start page. */
export function SectionHeader({ label, accent = 'var(--accent)', to, icon: Icon }: SectionHeaderProps) {
  const content = (
    <>
      <h2 style={{ borderColor: accent }}>{label}</h2>
      {Icon && <Icon size={18} aria-hidden />}
      {to && (
        <span className={classes.all}>
          Все <ChevronRight size={18} aria-hidden />
        </span>
      )}
    </>
  )
  return to ? (
    <Link className={classes.header} to={to}>
      {content}
    </Link>
  ) : (
    <div className={classes.header}>{content}</div>
  )
}
