import { MapPin } from 'lucide-react'
import { MAP_SEARCH } from '@/core/site/settings.ts'
import classes from './ClubAddress.module.css'

/** Where a club is, never cut off; a press shows the way there on a map. */
export const ClubAddress = ({ address }: { address: string }) => (
  <a
    className={classes.address}
    href={MAP_SEARCH + encodeURIComponent(address)}
    target="_blank"
    rel="noopener noreferrer"
  >
    <MapPin size={16} aria-label="Маршрут" /> <span>{address}</span>
  </a>
)
