import { Cigarette, Coffee, type LucideIcon, MapPin, ShieldCheck, UtensilsCrossed } from 'lucide-react'

interface Amenity {
  label: string
  icon: LucideIcon
  color: string
}

/** What a club has besides its tables, by the key that its staff choose; others have no chip. */
export const AMENITY_BADGES: Record<string, Amenity> = {
  hookah: { label: 'Кальян', icon: Cigarette, color: 'grape' },
  food: { label: 'Еда', icon: UtensilsCrossed, color: 'orange' },
  drinks: { label: 'Напитки', icon: Coffee, color: 'cyan' },
  wifi: { label: 'Wi-Fi', icon: ShieldCheck, color: 'blue' },
  parking: { label: 'Парковка', icon: MapPin, color: 'green' },
}
