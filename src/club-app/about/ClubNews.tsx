import { Anchor, Badge, Group, Spoiler, Stack, Text } from '@mantine/core'
import { Pin } from 'lucide-react'
import { type ClubPost, POST_KINDS } from '@/club/news.ts'
import { TypedText } from '@/ui/text/TypedText.tsx'

/** Five lines. */
const SHOWN_PX = 124

/** What a club has to tell; long texts open with a press. */
export const ClubNews = ({ posts }: { posts: readonly ClubPost[] }) => (
  <Stack gap="lg">
    {posts.map(({ id, kind, title, text, isPinned, link }) => (
      <article key={id}>
        <Group gap="sm" mb="xs">
          <Badge color={POST_KINDS[kind].color}>{POST_KINDS[kind].label}</Badge>
          {isPinned && (
            <Text size="sm" c="dimmed">
              <Pin size={14} aria-hidden /> Закреплено
            </Text>
          )}
        </Group>
        {title && (
          <Text fw={700}>
            <TypedText>{title}</TypedText>
          </Text>
        )}
        {text && (
          <Spoiler maxHeight={SHOWN_PX} showLabel="Читать дальше" hideLabel="Свернуть">
            <Text c="dimmed">
              <TypedText>{text}</TypedText>
            </Text>
          </Spoiler>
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
