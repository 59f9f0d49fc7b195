/*
 * Draws one clan member as a row, with the avatar, name, role badge, rating and number of games.
 * When the viewer heads the clan, the rows of the other members also get a menu to give a role or
 * to exclude the member. Both actions go through `system`, so the row keeps no state of its own.
 * Exclusion asks for confirmation first, while a new role is sent at once.
 */
import { Menu } from '@mantine/core'
import { Crown, UserMinus } from 'lucide-react'
import { CLAN_ROLE_KEYS, CLAN_ROLES, type GivenClanRole } from '@/player/family/family.ts'
import type { Clan, FamilyMember } from '@/player/family/queries.ts'
import type { ClanSystem } from '@/player/family/use-clan-system.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { RATINGS } from '@/player/ratings.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { counted, formatNumber, GAMES } from '@/ui/text/format.ts'
import { ClanRoleBadge } from './ClanRoleBadge.tsx'

interface FamilyMemberRowProps {
  member: FamilyMember
  clan: Clan
  system: ClanSystem
  hasLeft: boolean
}

/**
 * Leaving out 'don' means the menu can't hand the clan to somebody else. The type predicate makes
 * TypeScript see the rest as `GivenClanRole`, which a plain filter may leave as the wider type.
 */
const GIVEN = CLAN_ROLE_KEYS.filter((role): role is GivenClanRole => role !== 'don')

export function FamilyMemberRow({ member, clan, system, hasLeft }: FamilyMemberRowProps) {
  const { player, hierarchy_role } = member
  // Decided by the clan's `don_player_id`, not by the member's `hierarchy_role`. It puts the crown
  // beside the name and also withholds the menu, so the head can neither change his own role nor
  // exclude himself here.
  const isHead = member.player_id === clan.don_player_id
  const remove = async () => {
    const isSure = await confirm({
      title: 'Исключить из клана?',
      text: `Вы уверены, что хотите исключить ${player.name}?`,
      action: 'Исключить',
      danger: true,
    })
    // Nothing is removed until the dialog has resolved to yes; a refusal simply ends the handler.
    if (isSure) await system.removeMember(member)
  }
  return (
    <Row
      hasLeft={hasLeft}
      leading={<PlayerAvatar player={player} />}
      title={
        <>
          {player.name} {isHead && <Crown size={16} color="var(--warning)" aria-hidden />}
        </>
      }
      caption={
        <>
          <ClanRoleBadge role={hierarchy_role} />
          {formatNumber(player.elo_rating)} {RATINGS.earned.unit} • {counted(player.games_played, GAMES)}
        </>
      }
      actions={
        system.isHead &&
        !isHead && (
          <RowMenu name={player.name}>
            {GIVEN.map((role) => (
              <Menu.Item
                key={role}
                disabled={role === hierarchy_role}
                onClick={() => system.updateMemberRole(member, role)}
              >
                {CLAN_ROLES[role].name}
              </Menu.Item>
            ))}
            <Menu.Divider />
            <Menu.Item color="danger" leftSection={<UserMinus size={18} />} onClick={remove}>
              Исключить
            </Menu.Item>
          </RowMenu>
        )
      }
    />
  )
}
