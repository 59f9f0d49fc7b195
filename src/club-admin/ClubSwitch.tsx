/*
 * Shows the open club's name and, from two clubs on, turns it into a menu of them. A choice goes
 * through `useChosenClub`, which the dashboard reads too, so this component keeps no state of its
 * own.
 */
import { Text, UnstyledButton } from '@mantine/core'
import { ChevronsUpDown } from 'lucide-react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { CLUB_ROLE_LABELS, type ClubRole } from '@/club/roles.ts'
import { useStaffClubs } from '@/core/session/own-clubs.ts'
import { Menu } from '@/ui/dialogs/Menu.tsx'
import { mayLeave } from '@/ui/dialogs/unsaved-work.ts'
import classes from './ClubSwitch.module.css'
import { useChosenClub } from './chosen-club.ts'

/** The open club's name; for who runs several, the way to the others. */
export function ClubSwitch({ club }: { club: { id: string; name: string } }) {
  const clubs = useStaffClubs()
  const { choose } = useChosenClub()
  // Stands after both hooks, because the number of clubs may change between renders and React
  // needs the same hooks each time.
  if (clubs.length < 2) return club.name
  const open = async (id: string) => {
    // Picking the open club again does nothing and asks nothing. For another one, `mayLeave` has
    // to agree first, or unsaved work would be left behind unasked.
    if (id !== club.id && (await mayLeave())) choose(id)
  }
  return (
    <Menu position="bottom-start">
      <Menu.Target>
        <UnstyledButton className={classes.club} aria-label={`Другой клуб вместо «${club.name}»`}>
          <span>{club.name}</span> <ChevronsUpDown size={16} aria-hidden />
        </UnstyledButton>
      </Menu.Target>
      <Menu.Dropdown>
        {clubs.map(({ id, name, logo_url, role }) => (
          <Menu.Item
            key={id}
            leftSection={<ClubLogo club={{ name, logo_url }} size={28} />}
            rightSection={
              <Text size="xs" c="dimmed">
                {CLUB_ROLE_LABELS[role as ClubRole]}
              </Text>
            }
            aria-current={id === club.id || undefined}
            onClick={() => open(id)}
          >
            {name}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </Menu>
  )
}
