/*
 * Lets a club edit all levels of a tournament as one form and store them in a single write. Edits
 * change only the form's values, and saving hands the whole list to `change` from
 * `useStoredLevels`. A tournament without rows starts from the classic structure. The current
 * level and the sales are worked out again from the unsaved levels, so the director sees the
 * effect before saving. A finished tournament is only shown.
 */
import { Stack, Text } from '@mantine/core'
import { useCallback, useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { isFinished } from '../../record/statuses.ts'
import { levelsOrClassic } from '../generator/presets.ts'
import { type BlindLevel, useBlindLevels, useStructureTemplates } from '../queries.ts'
import { StructureField } from '../StructureField.tsx'
import { CLUB_TEMPLATE_TEXTS, SaveTemplateDialog } from '../templates/SaveTemplateDialog.tsx'
import {
  type ChangeLevels,
  describeFault,
  editedLevels,
  findLevelAgain,
  moveSales,
  readLevels,
} from './levels.ts'
import { PlayedStructure } from './PlayedStructure.tsx'
import { SoldUntil } from './SoldUntil.tsx'
import { useStoredLevels, withKeys } from './use-stored-levels.ts'

interface ClubBlindStructureProps {
  tournament: Tables<'tournaments'>
}

/** A tournament's levels, edited together: nothing changes for the players before they are saved. */
export default function ClubBlindStructure({ tournament }: ClubBlindStructureProps) {
  // The `key` mounts a new editor for each tournament; otherwise the state held in it would
  // outlive a switch to another one.
  return (
    <QueryState query={useBlindLevels(tournament.id)} failed="Не удалось загрузить структуру блайндов">
      {(rows) =>
        isFinished(tournament.status) ? (
          <PlayedStructure levels={readLevels(rows)} clubId={tournament.clan_id} />
        ) : (
          <EditedStructure key={tournament.id} tournament={tournament} rows={rows} />
        )
      }
    </QueryState>
  )
}

function EditedStructure({ tournament, rows }: ClubBlindStructureProps & { rows: BlindLevel[] }) {
  const { id, clan_id } = tournament
  // A tournament with no current level, or with 0, counts as being at level 1.
  const currentLevel = tournament.current_level || 1
  const { data: templates = [] } = useStructureTemplates(clan_id ?? undefined)
  const { change, ...structure } = useStoredLevels(id, rows)
  // Made once in a state initializer, so that the starting rows stay the same array and keep their
  // keys from one render to the next. The empty argument stands for nothing stored, which makes
  // `levelsOrClassic` fall back to classic.
  const [classic] = useState(() => withKeys(editedLevels(levelsOrClassic([]))))
  const template = useDialog('template')
  // The classic rows only fill the form here; the tournament has none until the form is saved.
  const stored = rows.length ? structure.stored : classic
  const form = useSubmitForm({
    of: id,
    stored: { levels: stored },
    validate: { levels: describeFault },
    // The form's list replaces the stored one as a whole, so the levels that `change` offers are
    // not used.
    submit: (_, { levels }) => change(() => levels),
    done: 'Структура блайндов сохранена',
    failed: 'Ошибка сохранения',
  })
  const { set } = form
  // These are the edited levels, not the stored ones: the list, the template dialog and the sales
  // line all work on them.
  const { levels } = form.values
  // `LevelList` needs a function that stays the same, hence `useCallback`. Each edit is applied to
  // `before`, the latest form values, so two quick edits build on each other instead of the second
  // undoing the first.
  const changeLevels = useCallback<ChangeLevels>(
    (apply) => set((before) => ({ levels: withKeys(apply(before.levels)) })),
    [set],
  )
  // A pair of title and text; `as const` keeps it a tuple instead of an array of strings.
  const applied = (text: string) => ['Шаблон применён', text] as const
  // `moveSales` and `findLevelAgain` both compare the stored levels with the edited ones. If the
  // current level isn't found again, its old number is kept as the mark.
  return (
    <Stack component="section" gap="lg">
      <SectionHeading title="Структура блайндов" caption="Управление уровнями и перерывами">
        <Text>Текущий уровень: {currentLevel}. Изменения применяются после сохранения.</Text>
        <SoldUntil tournament={{ ...tournament, ...moveSales(tournament, stored, levels) }} />
      </SectionHeading>
      <SubmitForm form={form} action="Сохранить структуру" isBlocked={!levels.length}>
        <StructureField
          levels={levels}
          onChange={changeLevels}
          error={form.errors.levels}
          templates={templates}
          onKeep={() => template.open()}
          currentLevel={findLevelAgain(currentLevel, stored, levels) ?? currentLevel}
          loadTitle="Загрузить шаблон"
          applied={({ name }) => applied(name)}
          loaded={({ name }) => applied(`Загружен: ${name}`)}
        />
      </SubmitForm>
      <EditorDialog
        opened={template.isOpen}
        onClose={template.close}
        size="md"
        title="Сохранить как шаблон"
        text="Сохраните текущую структуру для повторного использования"
      >
        <SaveTemplateDialog
          levels={readLevels(levels)}
          clubId={clan_id}
          onClose={template.close}
          texts={CLUB_TEMPLATE_TEXTS}
        />
      </EditorDialog>
    </Stack>
  )
}
