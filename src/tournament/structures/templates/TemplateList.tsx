/*
 * Lays out saved templates as a grid of cards with a create button, and draws the single card with
 * its edit, copy and remove buttons. Both parts hold no state: every press goes to a callback of
 * the screen that renders them.
 */
import { ActionIcon, Button, Group, SimpleGrid, Stack, Text } from '@mantine/core'
import { Copy, type LucideIcon, Pencil, Plus, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'

interface TemplateListProps {
  title: string
  /** How many there are. */
  count: string
  /**
   * Shown in place of the heading, the count and the grid when there are no cards.
   */
  empty: { title: string; text: string }
  onCreate: () => void
  /** One `TemplateCard` for each. */
  children: ReactNode[]
}

export function TemplateList({ title, count, empty, onCreate, children }: TemplateListProps) {
  const create = (
    <Button leftSection={<Plus size={18} />} onClick={onCreate}>
      Создать
    </Button>
  )
  // Emptiness is judged by the children and not by `count`, so they have to be an array, such as
  // the result of `map`. The create button appears in either case.
  if (!children.length) return <EmptyState {...empty}>{create}</EmptyState>
  return (
    <Stack>
      <SectionHeading title={title} caption={count}>
        {create}
      </SectionHeading>
      <SimpleGrid minColWidth="18rem">{children}</SimpleGrid>
    </Stack>
  )
}

interface TemplateCardProps {
  name: string
  description: string | null
  badge?: ReactNode
  /** Further buttons, before the usual ones. */
  actions?: { label: string; icon: LucideIcon; run: () => void }[]
  onEdit: () => void
  onCopy: () => void
  /**
   * Runs on the press itself; the card asks for no confirmation.
   */
  onRemove: () => void
  children: ReactNode
}

export function TemplateCard({
  name,
  description,
  badge,
  actions = [],
  onEdit,
  onCopy,
  onRemove,
  children,
}: TemplateCardProps) {
  // Labels double as React keys, so a further action must not reuse «Копировать» or «Удалить».
  const icons = [
    ...actions,
    { label: 'Копировать', icon: Copy, run: onCopy },
    { label: 'Удалить', icon: Trash2, run: onRemove },
  ]
  // The name in each icon's `aria-label` lets a screen reader tell the same button on different
  // cards apart. The body is a `div` because callers pass `div` rows, which a paragraph may not
  // contain.
  return (
    <Card
      title={name}
      caption={description}
      actions={badge}
      footer={
        <>
          <Button variant="default" leftSection={<Pencil size={16} />} onClick={onEdit}>
            Изменить
          </Button>
          <Group gap={0} ml="auto">
            {icons.map(({ label, icon: Icon, run }) => (
              <ActionIcon key={label} title={label} aria-label={`${label} «${name}»`} onClick={run}>
                <Icon size={18} />
              </ActionIcon>
            ))}
          </Group>
        </>
      }
    >
      <Text component="div" c="dimmed">
        {children}
      </Text>
    </Card>
  )
}
