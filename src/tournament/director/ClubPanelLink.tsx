import { Anchor, Text } from '@mantine/core'
import { Link } from 'react-router'

/** Whose tournament it is, with the way to the panel in which that club is run. */
export const ClubPanelLink = ({ club }: { club: { id: string; name: string } | null }) =>
  club ? (
    <Anchor component={Link} to={`/club-admin?club=${club.id}`} size="sm" c="dimmed" underline="always">
      {club.name}
    </Anchor>
  ) : (
    <Text span size="sm">
      Турнир платформы
    </Text>
  )
