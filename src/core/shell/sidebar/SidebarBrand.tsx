import { Link } from 'react-router'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import classes from './SidebarBrand.module.css'

interface SidebarBrandProps {
  title: string
  caption: string
  isExpanded: boolean
}

/** Whose site a sidebar belongs to, and the way to its front page. */
export const SidebarBrand = ({ title, caption, isExpanded }: SidebarBrandProps) => (
  <Link to="/" className={classes.brand} aria-label={isExpanded ? undefined : title}>
    <BrandMark />
    {isExpanded && (
      <span>
        <strong>{title}</strong>
        <small>
          <LiveDot /> {caption}
        </small>
      </span>
    )}
  </Link>
)
