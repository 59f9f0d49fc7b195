import type { Tables } from '@/core/database.types.ts'

export type ClubRole = Tables<'club_staff'>['role']

/** What the staff of a club are called, the head first. */
export const CLUB_ROLE_LABELS = {
  owner: 'Владелец',
  admin: 'Администратор',
  vovivudu: 'Директор',
  member: 'Участник',
} as const satisfies Record<string, string>
