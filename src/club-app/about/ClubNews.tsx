import { Anchor, Badge, Group, Stack, Text } from '@mantine/core'
import { Pin } from 'lucide-react'
import { type ClubPost, POST_KINDS } from '@/club/news.ts'

/** What a club has to tell. */
export const ClubNews = ({ posts }: { posts: readonly ClubPost[] }) => (
  <Stack gap="lg">
    {posts.map(({ id, kind, title, text, isPinned, link }) => (
      <article key={id}>
        <Group gap="sm" mb="xs">
          <Badge variant="light" color={POST_KINDS[kind].color}>
            {POST_KINDS[kind].label}
          </Badge>
          {isPinned && (
            <Text size="sm" c="dimmed">
              <Pin size={14} aria-hidden /> Закреплено
            </Text>
          )}
        </Group>
        {title && (
          <Text fw={700} lineClamp={2}>
            {title}
          </Text>
        )}
        {text && (
          <Text c="dimmed" lineClamp={3}>
            {text}
          </Text>
        )}
        {link && (
          <Anchor href={link} target="_blank" rel="noopener noreferrer">
            Подробнее
          </Anchor>
        )}
      </article>
    ))}
  </Stack>
)
