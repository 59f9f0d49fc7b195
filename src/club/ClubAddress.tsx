import { MapPin } from 'lucide-react'
import { MAP_SEARCH } from '@/core/site/settings.ts'
import classes from './ClubAddress.module.css'

interface ClubAddressProps {
  address: string
  /** In one line, where a press on what is around it shows the whole. */
  isShort?: boolean
}

/** Where a club is; a press shows the way there on a map. */
export const ClubAddress = ({ address, isShort }: ClubAddressProps) => (
  <a
    className={classes.address}
    data-short={isShort || undefined}
    title={isShort ? address : undefined}
    href={MAP_SEARCH + encodeURIComponent(address)}
    target="_blank"
    rel="noopener noreferrer"
  >
    <MapPin size={16} aria-label="Маршрут" /> <span>{address}</span>
  </a>
)
