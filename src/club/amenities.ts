import { Cigarette, Coffee, type LucideIcon, MapPin, ShieldCheck, UtensilsCrossed } from 'lucide-react'

interface Amenity {
  label: string
  /** What it means, and its sign, for the staff who tick it. */
  description: string
  sign: string
  icon: LucideIcon
  color: string
}

/** What a club has besides its tables, by the key that its staff choose; others have no chip. */
export const AMENITY_BADGES: Record<string, Amenity> = {
  hookah: {
    label: 'Кальян',
    description: 'Кальянная зона в клубе',
    sign: '💨',
    icon: Cigarette,
    color: 'grape',
  },
  food: { label: 'Еда', description: 'Кухня или снеки', sign: '🍕', icon: UtensilsCrossed, color: 'orange' },
  drinks: { label: 'Напитки', description: 'Бар или кофейня', sign: '☕', icon: Coffee, color: 'cyan' },
  wifi: { label: 'Wi-Fi', description: 'Бесплатный Wi-Fi', sign: '📶', icon: ShieldCheck, color: 'blue' },
  parking: { label: 'Парковка', description: 'Парковка рядом', sign: '🅿️', icon: MapPin, color: 'green' },
}
