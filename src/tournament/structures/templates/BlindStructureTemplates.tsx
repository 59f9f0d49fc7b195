/*
 * Lists the blind structures of one club, or of the platform, as cards and opens dialogs to
 * create, edit or preview one. The query feeds the list, and each card reads its levels from its
 * own row for a short summary. Two independent dialog states hold the structure being edited and
 * the one being previewed. Copying and removing go straight to the actions, while creating and
 * editing share one editor dialog, told apart by whether it has a subject.
 */
import { Badge, Text } from '@mantine/core'
import { Eye } from 'lucide-react'
import { useState } from 'react'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { counted } from '@/ui/text/format.ts'
import { useStructureTemplateActions } from '../actions.ts'
import { TEMPLATE_GENERATOR } from '../generator/generator-panel.ts'
import { LevelTable } from '../levels/LevelTable.tsx'
import { describeSizeBriefly, previewLevels } from '../levels/level-texts.ts'
import { readLevels } from '../levels/levels.ts'
import { type StructureTemplate, useStructureTemplates } from '../queries.ts'
import { BlindStructureTemplateEditor } from './BlindStructureTemplateEditor.tsx'
import { TemplateCard, TemplateList } from './TemplateList.tsx'
import { copyStructure, newestFirst } from './templates.ts'

/** The blind structures kept for new tournaments. */
export function BlindStructureTemplates({ clubId }: { clubId?: string }) {
  // The query, the copies and the editor all take this one scope, so a copied structure is stored
  // under the same owner as the list it was copied from. An absent club becomes null, which stands
  // for the platform.
  const scope = clubId ?? null
  const structures = useStructureTemplates(scope)
  const { copy, remove } = useStructureTemplateActions()
  // Kept here and not in the editor, so that the generator's parameters carry over from one opened
  // structure to the next for as long as this list stays mounted.
  const [parameters, setParameters] = useState(TEMPLATE_GENERATOR.parameters)
  const editor = useDialog<StructureTemplate>('structure')
  const preview = useDialog<StructureTemplate>()
  // `newestFirst` sorts into a new array, so the query's own data keeps its order. Default
  // structures lead whatever their age: a default one from January stands before an ordinary one
  // from March.
  return (
    <QueryState query={structures}>
      {(list) => (
        <>
          <TemplateList
            title="Структуры блайндов"
            count={`${counted(list.length, ['структура', 'структуры', 'структур'])} • VPS БД`}
            empty={{ title: 'Нет структур', text: 'Создайте первую или используйте встроенные пресеты.' }}
            onCreate={() => editor.open()}
          >
            {newestFirst(list).map((structure) => {
              // Read once for both the size line and the preview lines. Those lines also serve as
              // React keys, so they have to differ within a card.
              const levels = readLevels(structure.levels, 0)
              return (
                <TemplateCard
                  key={structure.id}
                  name={structure.name}
                  description={structure.description}
                  badge={structure.is_default && <Badge>По умолчанию</Badge>}
                  actions={[{ label: 'Посмотреть', icon: Eye, run: () => preview.open(structure) }]}
                  onEdit={() => editor.open(structure)}
                  onCopy={() => copy(copyStructure(structure, scope))}
                  onRemove={() => remove(structure)}
                >
                  <div>{describeSizeBriefly(levels)}</div>
                  {previewLevels(levels).map((line) => (
                    <div key={line} className="figures">
                      {line}
                    </div>
                  ))}
                </TemplateCard>
              )
            })}
          </TemplateList>
          <EditorDialog
            opened={editor.isOpen}
            onClose={editor.close}
            size="52rem"
            title={editor.subject ? 'Редактирование структуры' : 'Новая структура блайндов'}
          >
            <BlindStructureTemplateEditor
              structure={asListed(list, editor.subject)}
              parameters={parameters}
              onParametersChange={setParameters}
              clubId={scope}
              onClose={editor.close}
            />
          </EditorDialog>
          <Modal opened={preview.isOpen} onClose={preview.close} size="lg" title={preview.subject?.name}>
            <Text mb="lg">{preview.subject?.description}</Text>
            <LevelTable levels={readLevels(preview.subject?.levels, 0)} />
          </Modal>
        </>
      )}
    </QueryState>
  )
}
