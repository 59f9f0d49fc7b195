import { CLAN_ROLES, clanRoleOf } from '@/core/family/family.ts'
import classes from './ClanRoleBadge.module.css'

/** What a member is in the family, in the colour of his role. */
export function ClanRoleBadge({ role }: { role: string | null }) {
  const { name, description, color } = CLAN_ROLES[clanRoleOf(role)]
  return (
    <span className={classes.badge} data-colour={color} title={description}>
      {name}
    </span>
  )
}
