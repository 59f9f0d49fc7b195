import { BriefcaseBusiness, Crown, type LucideIcon, ShieldCheck, User } from 'lucide-react'
import type { Tables } from '@/core/backend/database.types.ts'

export type ClubRole = Tables<'club_staff'>['role']

/** What the staff of a club are called, the head first. */
export const CLUB_ROLE_LABELS = {
  owner: 'Владелец',
  admin: 'Администратор',
  vovivudu: 'Директор',
  member: 'Участник',
} as const satisfies Record<ClubRole, string>

export const CLUB_ROLES = Object.keys(CLUB_ROLE_LABELS) as ClubRole[]

/** The owner's is never given. */
export type GivenRole = Exclude<ClubRole, 'owner'>

export const ROLE_MARKS: Record<ClubRole, { icon: LucideIcon; color: string }> = {
  owner: { icon: Crown, color: 'warning' },
  admin: { icon: ShieldCheck, color: 'violet' },
  vovivudu: { icon: BriefcaseBusiness, color: 'blue' },
  member: { icon: User, color: 'gray' },
}

export const PERMISSION_LABELS = {
  manage_tournaments: 'Турниры',
  manage_players: 'Игроки',
  manage_staff: 'Персонал',
  view_analytics: 'Аналитика',
} as const

export type Permissions = Record<keyof typeof PERMISSION_LABELS, boolean>

/** What is noted beside a new role. What somebody may do follows from the role alone. */
export const defaultPermissions = (role: GivenRole): Permissions => ({
  manage_tournaments: role !== 'member',
  manage_players: role === 'admin',
  manage_staff: false,
  view_analytics: role !== 'member',
})
