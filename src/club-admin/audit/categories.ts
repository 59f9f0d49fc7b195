/*
 * Gives each audit category a label, an icon and a colour, and each action an icon. Both tables
 * are records over the log's own types, so a category or action added there does not compile until
 * it has its entry here.
 */
import {
  Activity,
  CircleCheck,
  CirclePlus,
  Coins,
  type LucideIcon,
  Pencil,
  Play,
  Settings,
  TrendingUp,
  Trophy,
  Users,
} from 'lucide-react'
import type { AuditAction, AuditCategory } from './audit-log.ts'

interface Category {
  label: string
  icon: LucideIcon
  color: string
}

/** In the order of the filters. */
export const AUDIT_CATEGORIES: Record<AuditCategory, Category> = {
  tournament: { label: 'Турниры', icon: Trophy, color: 'var(--accent)' },
  player: { label: 'Игроки', icon: Users, color: '#60a5fa' },
  rating: { label: 'Рейтинг', icon: TrendingUp, color: 'var(--warning)' },
  staff: { label: 'Персонал', icon: Settings, color: '#a78bfa' },
  finance: { label: 'Финансы', icon: Coins, color: 'var(--live)' },
  system: { label: 'Система', icon: Activity, color: 'var(--text-quiet)' },
}

/**
 * Creating and registering share an icon; the category and the description tell them apart.
 */
export const AUDIT_ACTION_ICONS: Record<AuditAction, LucideIcon> = {
  create: CirclePlus,
  register: CirclePlus,
  start: Play,
  finish: CircleCheck,
  update: Pencil,
}
