import { CLAN_ROLES, type ClanRole } from '@/player/family/family.ts'
import classes from './ClanRoleBadge.module.css'

/** What a member is in the family, in the colour of his role. */
export function ClanRoleBadge({ role }: { role: ClanRole }) {
  const { name, description, color } = CLAN_ROLES[role]
  return (
    <span className={classes.badge} data-colour={color} title={description}>
      {name}
    </span>
  )
}
