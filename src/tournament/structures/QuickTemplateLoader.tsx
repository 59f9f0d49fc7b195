import { Badge, UnstyledButton } from '@mantine/core'
import type { StructureLevel } from './levels.ts'
import classes from './QuickTemplateLoader.module.css'
import { type StructureTemplate, type TournamentTemplate, useTournamentTemplates } from './queries.ts'
import { templateLevels } from './templates.ts'

interface QuickTemplateLoaderProps {
  clanId: string | null
  /** The structures of the same scope, some of which templates refer to. */
  structures: readonly StructureTemplate[] | undefined
  /** Gets the levels too; none when the template has no structure. */
  onApply: (template: TournamentTemplate, levels: StructureLevel[]) => void
}

/** Starts a new tournament from a saved template. Takes no room while there is none. */
export function QuickTemplateLoader({ clanId, structures, onApply }: QuickTemplateLoaderProps) {
  const { data: templates } = useTournamentTemplates(clanId)
  if (!templates?.length || !structures) return null
  return (
    <section className={classes.loader} aria-label="Из шаблона">
      <h3>Из шаблона</h3>
      <div className={classes.templates}>
        {templates.map((template) => {
          const levels = templateLevels(template, structures)
          return (
            <UnstyledButton
              key={template.id}
              className={classes.template}
              onClick={() => onApply(template, levels)}
            >
              {template.name}
              {levels.length > 0 && <Badge variant="light">+структура</Badge>}
            </UnstyledButton>
          )
        })}
      </div>
    </section>
  )
}
