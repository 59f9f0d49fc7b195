import { Badge, Code, Text } from '@mantine/core'
import { SafeHtml } from '@/ui/text/SafeHtml.tsx'
import type { CmsContentItem } from '../content.ts'

/** For fields with code in them. */
export const MONOSPACE = { input: { fontFamily: 'monospace' } }

function readable(json: string): string | undefined {
  try {
    return JSON.stringify(JSON.parse(json || '{}'), null, 2)
  } catch {
    return undefined
  }
}

interface ContentValueProps {
  item: Pick<CmsContentItem, 'content_type' | 'content_value'>
  empty?: string
}

/** A text as its type says it is shown. */
export function ContentValue({ item, empty = 'Пусто' }: ContentValueProps) {
  const { content_type, content_value } = item
  if (content_type === 'json') {
    const json = readable(content_value ?? '')
    return json ? (
      <Code block mah={320}>
        {json}
      </Code>
    ) : (
      <Text c="danger">Некорректный JSON</Text>
    )
  }
  if (!content_value) return <Text c="dimmed">{empty}</Text>
  if (content_type === 'html') return <SafeHtml html={content_value} />
  return <Text style={{ overflowWrap: 'anywhere', whiteSpace: 'pre-wrap' }}>{content_value}</Text>
}

/** No page shows such a text before somebody has changed it. */
export const SampleBadge = () => (
  <Badge color="gray" title="На странице не стоит, пока его не изменят">
    Образец
  </Badge>
)
