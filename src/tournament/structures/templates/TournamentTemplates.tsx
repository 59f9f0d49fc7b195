/*
 * Shows the tournament templates of one club, or of the platform, as cards and opens one dialog to
 * create or edit them. Two queries run for the same scope: the templates decide what is shown, and
 * the blind structures supply the names on the cards and the choices in the editor. Copying and
 * removing act directly from the card.
 */
import { Badge } from '@mantine/core'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { counted, formatNumber, formatRubles } from '@/ui/text/format.ts'
import { formatName } from '../../record/formats.ts'
import { useTournamentTemplateActions } from '../actions.ts'
import { type TournamentTemplate, useStructureTemplates, useTournamentTemplates } from '../queries.ts'
import { TemplateCard, TemplateList } from './TemplateList.tsx'
import { TournamentTemplateEditor } from './TournamentTemplateEditor.tsx'
import { copyTemplate, structureNote } from './templates.ts'

/** The templates that the tournament editor offers for a new tournament. */
export function TournamentTemplates({ clubId }: { clubId?: string }) {
  // Shared by both queries, the copies and the editor, so that templates and the structures they
  // refer to come from the same owner.
  const scope = clubId ?? null
  const templates = useTournamentTemplates(scope)
  // Only the templates pass through `QueryState`. Until the structures arrive the list is empty,
  // and cards of linked templates stand without a note.
  const structures = useStructureTemplates(scope).data ?? []
  const { copy, remove } = useTournamentTemplateActions()
  const editor = useDialog<TournamentTemplate>('template')
  return (
    <QueryState query={templates}>
      {(list) => (
        <>
          <TemplateList
            title="Шаблоны турниров"
            count={`${counted(list.length, ['шаблон', 'шаблона', 'шаблонов'])} • VPS БД`}
            empty={{ title: 'Нет шаблонов', text: 'Создайте первый для быстрого запуска турниров.' }}
            onCreate={() => editor.open()}
          >
            {list.map((template) => {
              // Undefined when the template has no structure or its link finds none, and the row
              // is then left out.
              const note = structureNote(template, structures)
              // A `max_players` of 0 reads as ∞, and a `timer_duration` of 1200 seconds as 20
              // minutes. A copy leaves out the id and the dates, gets «(копия)» after its name and
              // belongs to this scope.
              return (
                <TemplateCard
                  key={template.id}
                  name={template.name}
                  description={template.description}
                  badge={<Badge>{formatName(template.tournament_format)}</Badge>}
                  onEdit={() => editor.open(template)}
                  onCopy={() => copy(copyTemplate(template, scope))}
                  onRemove={() => remove(template)}
                >
                  <div>
                    {formatRubles(template.participation_fee)} · {formatNumber(template.starting_chips)} фишек
                    · {template.max_players || '∞'} чел · {Math.round(template.timer_duration / 60)} мин
                  </div>
                  {note && <div>{note}</div>}
                </TemplateCard>
              )
            })}
          </TemplateList>
          <EditorDialog
            opened={editor.isOpen}
            onClose={editor.close}
            size="52rem"
            title={editor.subject ? 'Редактирование шаблона' : 'Новый шаблон'}
          >
            <TournamentTemplateEditor
              template={asListed(list, editor.subject)}
              blindStructures={structures}
              clubId={scope}
              onClose={editor.close}
            />
          </EditorDialog>
        </>
      )}
    </QueryState>
  )
}
