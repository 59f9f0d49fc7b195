/*
 * Draws tags as badges, keyed by their own text, or nothing without tags.
 */
import { Badge, Group } from '@mantine/core'

export const PostTags = ({ tags }: { tags: readonly string[] }) =>
  tags.length > 0 && (
    <Group gap="xs">
      {tags.map((tag) => (
        <Badge key={tag} variant="default">
          {tag}
        </Badge>
      ))}
    </Group>
  )
