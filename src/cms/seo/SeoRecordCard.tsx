/*
 * Summarises one SEO record as a card with its title, description, robots rule and first keywords.
 * Missing texts are replaced by notes and flagged with a warning badge; the pencil hands control
 * back through onEdit.
 */
import { ActionIcon, Badge, Code, Group } from '@mantine/core'
import { Pencil } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { splitKeywords } from './analysis.ts'
import type { CmsPageSeo } from './use-cms-seo.ts'

/**
 * Keywords beyond this many are folded into a single "+N" badge.
 */
const SHOWN_KEYWORDS = 5

/** What a page says of itself, and what it still lacks. */
export function SeoRecordCard({ record, onEdit }: { record: CmsPageSeo; onEdit: () => void }) {
  const { page_slug, meta_title, meta_description, meta_keywords } = record
  // An empty string falls back too, not just null. The badge turns to the danger colour when the
  // rule contains "noindex".
  const robots = record.robots_meta || 'index, follow'
  const keywords = splitKeywords(meta_keywords ?? '')
  // Zero or negative when all keywords fit, which hides the extra badge. Eight keywords give five
  // badges and "+3".
  const others = keywords.length - SHOWN_KEYWORDS
  return (
    <Card
      title={meta_title || 'Заголовок не задан'}
      caption={meta_description || 'Описание не задано'}
      actions={
        <ActionIcon aria-label={`Изменить: ${page_slug}`} onClick={onEdit}>
          <Pencil size={18} />
        </ActionIcon>
      }
    >
      <Group gap="sm">
        <Code>{page_slug}</Code>
        <Badge color={robots.includes('noindex') ? 'danger' : 'gray'}>{robots}</Badge>
        {!(meta_title && meta_description) && <Badge color="warning">Оптимизировать</Badge>}
      </Group>
      {keywords.length > 0 && (
        <Group gap="xs">
          {keywords.slice(0, SHOWN_KEYWORDS).map((word, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a keyword may be typed twice
            <Badge key={index} variant="default" tt="none">
              {word}
            </Badge>
          ))}
          {others > 0 && <Badge variant="default">+{others}</Badge>}
        </Group>
      )}
    </Card>
  )
}
