/*
 * Shows a tournament's stored blind structure and, while the tournament is not over, lets a
 * director change it. The rows come from one query; the editor below passes them to
 * `useStoredLevels`, and applying a template, editing a row and removing one go through the
 * `change` it returns. Only the creation of the default structure writes by another way and asks
 * for the rows to be reloaded. The level form, the template form and the picker share a single
 * dialog state.
 */
import { Button, Group, Stack } from '@mantine/core'
import { FolderOpen, Layers, Pencil, Plus, Save, Trash2 } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useTournament } from '../../record/queries.ts'
import { createDefaultLevels, useStructureTemplateActions } from '../actions.ts'
import { type BlindLevel, blindLevelsKey, useBlindLevels, useStructureTemplates } from '../queries.ts'
import { StructurePicker } from '../StructurePicker.tsx'
import type { StructureCard } from '../structure-cards.ts'
import { SaveTemplateDialog } from '../templates/SaveTemplateDialog.tsx'
import { LevelDialog } from './LevelDialog.tsx'
import { LevelTable } from './LevelTable.tsx'
import { describeSizeBriefly } from './level-texts.ts'
import { describeFault, readLevels, type StructureLevel, totalLevels } from './levels.ts'
import { PlayedStructure } from './PlayedStructure.tsx'
import { SoldUntil } from './SoldUntil.tsx'
import { removeRow } from './structure-editor.ts'
import { useStoredLevels } from './use-stored-levels.ts'

interface BlindStructureEditorProps {
  tournamentId: string
  /** The club whose templates are offered and added to; without one, those of the platform and its clubs. */
  clubId?: string
  /** The tournament has ended, and its levels stay as they were played. */
  isOver?: boolean
}

/** A tournament's stored structure: every change is saved at once. */
export function BlindStructureEditor(props: BlindStructureEditorProps) {
  // The editor is mounted only once rows are there, so `StoredStructure` can take them as given;
  // an empty list is a valid result and leads to its empty state.
  const query = useBlindLevels(props.tournamentId)
  return (
    <Stack component="section" gap="lg">
      <QueryState query={query} failed="Не удалось загрузить структуру блайндов">
        {(rows) =>
          props.isOver ? (
            <PlayedStructure levels={readLevels(rows)} clubId={props.clubId ?? null} />
          ) : (
            <StoredStructure {...props} rows={rows} />
          )
        }
      </QueryState>
    </Stack>
  )
}

/**
 * One value says which dialog is meant, so two can't be open together. A `level` without a `row`
 * adds a level, with one it edits that row.
 */
type OpenDialog = { kind: 'level'; row?: StructureLevel } | { kind: 'pick' } | { kind: 'save' }

/**
 * Holds the actions on a structure that may still change. An empty structure offers only creation
 * or a template, since the totals, the table and saving as a template need rows.
 */
function StoredStructure({ tournamentId, clubId, rows }: BlindStructureEditorProps & { rows: BlindLevel[] }) {
  const { subject: dialog, isOpen, open, close } = useDialog<OpenDialog>('levels')
  // The editor doesn't wait for the templates: until they have loaded, or if that fails, the
  // picker gets an empty list.
  const templates = useStructureTemplates(clubId)
  const { remove: removeTemplate } = useStructureTemplateActions('Шаблон удалён')
  // Kept whole besides being taken apart, because `LevelDialog` also needs its `stored` and
  // `latestOf` to notice changes by others.
  const structure = useStoredLevels(tournamentId, rows)
  const { levels, change } = structure
  // Needed only for the `SoldUntil` line, which is left out until the tournament has loaded; the
  // levels can be edited meanwhile.
  const { data: tournament } = useTournament(tournamentId)

  // This write doesn't pass through `change`, so it has to name the query of the levels itself;
  // without the reload the empty state would stay on screen.
  const [createDefault, isCreating] = useWrite(() => createDefaultLevels(tournamentId), {
    reloads: [blindLevelsKey(tournamentId)],
    done: 'Создана стандартная структура блайндов',
    failed: 'Не удалось создать структуру',
  })
  // The order matters: check, store, then close. If the check or the write throws, `close` is not
  // reached and the picker stays open for another choice. The returned text carries the name of
  // the card and becomes the success message through `done`.
  const [apply] = useWrite(
    async (card: StructureCard) => {
      // A template may hold levels that can't be played, so they are checked before anything is
      // written. `Refused` carries the reason found.
      const fault = describeFault(card.levels)
      if (fault) throw new Refused(fault)
      // The callback ignores the present levels: a template replaces the whole structure and is
      // not merged into it.
      await change(() => card.levels)
      close()
      return `Применён шаблон: ${card.name}`
    },
    { done: (text) => text, failed: 'Не удалось применить шаблон' },
  )
  // The row is found by key, not by position, in the levels that `change` hands over, so a shift
  // in the list doesn't remove a neighbour. The key travels as a string, made by `String(row.key)`
  // at the button, and is turned back into a number here.
  const [removeLevel] = useWrite(
    // By its id each row is a thing of its own, and none waits to go from the list.
    ({ id }: { id: string }) => change((levels) => removeRow(levels, Number(id))),
    {
      done: 'Уровень удален, нумерация обновлена',
      failed: 'Не удалось удалить уровень',
    },
  )

  // Undefined both when a level is being added and when another dialog is open. The title and text
  // of the level dialog follow from it.
  const row = dialog?.kind === 'level' ? dialog.row : undefined
  // Levels and breaks are counted apart, while the minutes include both: the express preset gives
  // 31 levels, 4 breaks and 385 minutes, of which 40 are breaks.
  const total = totalLevels(levels)
  return (
    <>
      {levels.length === 0 ? (
        <EmptyState
          icon={Layers}
          title="Структура блайндов не создана"
          text="Создайте стандартную структуру или примените готовый шаблон"
        >
          <Group justify="center">
            <Button loading={isCreating} onClick={createDefault}>
              Создать стандартную
            </Button>
            <Button variant="default" onClick={() => open({ kind: 'pick' })}>
              Из шаблона
            </Button>
          </Group>
        </EmptyState>
      ) : (
        <>
          <SectionHeading title="Структура блайндов" caption={describeSizeBriefly(levels)}>
            <Button
              variant="default"
              leftSection={<FolderOpen size={18} />}
              onClick={() => open({ kind: 'pick' })}
            >
              Загрузить шаблон
            </Button>
            <Button variant="default" leftSection={<Save size={18} />} onClick={() => open({ kind: 'save' })}>
              Сохранить как шаблон
            </Button>
            <Button leftSection={<Plus size={18} />} onClick={() => open({ kind: 'level' })}>
              Добавить уровень
            </Button>
          </SectionHeading>
          <Figures
            items={[
              ['Уровни', total.levels],
              ['Перерывы', total.breaks],
              ['Время', `${total.minutes} мин`],
              ['Макс. BB', formatNumber(total.highestBigBlind)],
            ]}
          />
          {tournament && <SoldUntil tournament={tournament} />}
          <LevelTable
            levels={levels}
            actions={(row) => (
              <RowActions
                of={`уровень ${row.level}`}
                actions={[
                  { label: 'Редактировать', icon: Pencil, run: () => open({ kind: 'level', row }) },
                  { label: 'Удалить', icon: Trash2, run: () => removeLevel({ id: String(row.key) }) },
                ]}
              />
            )}
          />
        </>
      )}
      <EditorDialog
        opened={isOpen && dialog?.kind === 'level'}
        onClose={close}
        size="md"
        title={row ? 'Редактировать уровень' : 'Добавить уровень'}
        text={row ? 'Измените параметры уровня блайндов' : 'Создайте новый уровень блайндов или перерыв'}
      >
        <LevelDialog structure={structure} row={row} onClose={close} />
      </EditorDialog>
      <EditorDialog
        opened={isOpen && dialog?.kind === 'save'}
        onClose={close}
        size="md"
        title="Сохранить как шаблон"
        text="Сохраните текущую структуру блайндов как шаблон для повторного использования"
      >
        <SaveTemplateDialog levels={levels} clubId={clubId ?? null} onClose={close} />
      </EditorDialog>
      <StructurePicker
        opened={isOpen && dialog?.kind === 'pick'}
        onClose={close}
        templates={templates.data ?? []}
        onApply={apply}
        onRemove={({ key }) => removeTemplate({ id: key })}
      />
    </>
  )
}
