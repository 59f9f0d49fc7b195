/*
 * Lists the members of the open club, with the means to add, import and remove them. Members come
 * in as a query; they get their names within the club, then a role from the staff list and a mark
 * that tells namesakes apart, and the table shows the joined entries. The rights from useOpenClub
 * decide which buttons work and which rows have a menu.
 */
import { Badge, Group, Menu } from '@mantine/core'
import type { UseQueryResult } from '@tanstack/react-query'
import { UserMinus } from 'lucide-react'
import { useCallback, useDeferredValue, useMemo } from 'react'
import type { ClubMember } from '@/club/members.ts'
import { CLUB_ROLES, type ClubRole, ROLE_MARKS } from '@/club/roles.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { STARTING_RATING } from '@/player/ratings.ts'
import { useNamedInClub } from '@/player/search/club-names.ts'
import { NameApart } from '@/player/search/NameApart.tsx'
import { useApart } from '@/player/search/use-apart.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { useOpenClub } from '../club-context.tsx'
import { useStaffList } from '../staff/queries.ts'
import { AddClubPlayerDialog } from './AddClubPlayerDialog.tsx'
import { useRemoveMember } from './actions.ts'
import { ClubPlayersImport } from './ClubPlayersImport.tsx'

const ROLE_BADGES: Record<ClubRole, string> = {
  owner: 'Влд.',
  admin: 'Адм.',
  vovivudu: 'Дир.',
  member: 'Уч.',
}

/**
 * The role and `apart` are joined on below. `clubName` isn't set there, so it has to come along
 * with the people from useNamedInClub, and the search relies on it.
 */
interface RosterEntry extends ClubMember {
  role: ClubRole
  apart: string | undefined
  clubName: string | undefined
}

const COLUMNS: Column<RosterEntry>[] = [
  { id: 'name', heading: 'Игрок', value: ({ name }) => name, cell: NameApart },
  {
    id: 'rating',
    heading: 'ELO',
    isFigure: true,
    isMain: true,
    // A missing rating and a zero both count as the starting one. The cell repeats the rule, so
    // that the order of the rows agrees with the numbers on show.
    value: ({ elo_rating }) => elo_rating || STARTING_RATING,
    cell: ({ elo_rating }) => formatNumber(elo_rating || STARTING_RATING),
  },
  { id: 'games', heading: 'Игры', isFigure: true, value: ({ games_played }) => games_played },
  {
    id: 'role',
    heading: 'Роль',
    // Sorts by the place in CLUB_ROLES, not by the letters of the badge.
    value: ({ role }) => CLUB_ROLES.indexOf(role),
    cell: ({ role }) => <Badge color={ROLE_MARKS[role].color}>{ROLE_BADGES[role]}</Badge>,
  },
]

const showAvatar = (member: RosterEntry) => <PlayerAvatar player={member} size={36} />

/** Everybody in the club, the newest first; whoever runs it adds and removes people. */
export function ClubRoster({ members }: { members: UseQueryResult<ClubMember[]> }) {
  const { club, isAdmin, isOwner } = useOpenClub()
  const { data: staff } = useStaffList(club.id)
  const remove = useRemoveMember(club.id)
  // Whoever works here needn't wait until a thousand people are sorted anew.
  const people = useNamedInClub(club.id, useDeferredValue(members.data))
  // The empty list stands in while the members load, because the hook must run on each render.
  const apart = useApart(club.id, people ?? [], { hasRatings: true })

  const entries = useMemo(() => {
    // An invitation that hasn't been accepted gives no role yet: somebody invited as «admin» is
    // still shown as a member. Staff without a player fall under the key undefined, which matches
    // no member.
    const roles = new Map(
      staff?.map(({ player, role, accepted_at }) => [player?.id, accepted_at ? role : 'member']),
    )
    // The owner is known from the club itself and goes before whatever the staff list says; who
    // isn't on that list is a member. Without people the entries stay undefined rather than empty.
    return people?.map((member) => ({
      ...member,
      role: member.id === club.don_player_id ? 'owner' : (roles.get(member.id) ?? 'member'),
      apart: apart.get(member.id),
    }))
  }, [people, staff, club.don_player_id, apart])

  // The owner's row never gets a menu, a row with another role gets one only when the owner looks,
  // a plain member's for whoever may see the actions at all. The callback keeps its identity until
  // the rights change, as `remove` is memoized too.
  const actions = useCallback(
    (member: RosterEntry) =>
      // Roles are the owner's to end.
      member.role !== 'owner' &&
      (isOwner || member.role === 'member') && (
        <RowMenu name={member.name}>
          <Menu.Item color="danger" leftSection={<UserMinus size={18} />} onClick={() => remove(member)}>
            Удалить
          </Menu.Item>
        </RowMenu>
      ),
    [remove, isOwner],
  )
  return (
    <DataTable
      label="Участники клуба"
      rows={entries}
      query={members}
      columns={COLUMNS}
      leading={showAvatar}
      searchedBy={({ name, clubName }) => [name, clubName]}
      filters={
        <Group
          gap="sm"
          wrap="nowrap"
          title={isAdmin ? undefined : 'Участников добавляют владелец клуба и администраторы'}
        >
          <AddClubPlayerDialog clubId={club.id} disabled={!isAdmin} />
          <ClubPlayersImport clubId={club.id} disabled={!isAdmin} />
        </Group>
      }
      actions={isAdmin ? actions : undefined}
      staysPut=""
      empty={
        <EmptyState title="Нет игроков" text={isAdmin && 'Добавьте первого или загрузите список из файла'} />
      }
    />
  )
}
