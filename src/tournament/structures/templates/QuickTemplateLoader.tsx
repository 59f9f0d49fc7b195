import { Badge, Button, Group } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { StructureLevel } from '../levels/levels.ts'
import { type StructureTemplate, type TournamentTemplate, useTournamentTemplates } from '../queries.ts'
import { templateLevels } from './templates.ts'

interface QuickTemplateLoaderProps {
  clubId: string | null
  /** The structures of the same scope, some of which templates refer to. */
  structures: readonly StructureTemplate[] | undefined
  /** Gets the levels too; none when the template has no structure. */
  onApply: (template: TournamentTemplate, levels: StructureLevel[]) => void
}

/** Starts a new tournament from a saved template. Takes no room while there is none. */
export function QuickTemplateLoader({ clubId, structures, onApply }: QuickTemplateLoaderProps) {
  const { data: templates } = useTournamentTemplates(clubId)
  if (!templates?.length || !structures) return null
  return (
    <Card title="Из шаблона" level={4}>
      <Group gap="sm">
        {templates.map((template) => {
          const levels = templateLevels(template, structures)
          return (
            <Button
              key={template.id}
              variant="default"
              rightSection={levels.length > 0 && <Badge>+структура</Badge>}
              onClick={() => onApply(template, levels)}
            >
              {template.name}
            </Button>
          )
        })}
      </Group>
    </Card>
  )
}
