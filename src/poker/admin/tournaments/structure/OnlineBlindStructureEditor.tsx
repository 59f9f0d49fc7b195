/*
 * Lets an administrator build the blind levels of a tournament from a template, by scaling, or row
 * by row. The list belongs to the parent: each action works out a new list from the current one
 * and passes it up, and the next render shows the result. Templates, scaling, adding and deleting
 * go through one helper that also shows a message, while editing a row opens a dialog with its own
 * form. The parent's error, if there is one, appears above the templates.
 */
import { Button, Group, Input, Stack } from '@mantine/core'
import { Coffee, Pencil, Plus, Trash2 } from 'lucide-react'
import { type StructureLevel, totalLevels } from '@/tournament/structures/levels/levels.ts'
import { removeRow } from '@/tournament/structures/levels/structure-editor.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { EditLevel } from './EditLevel.tsx'
import { OnlineLevels } from './OnlineLevels.tsx'
import {
  addOnlineBreak,
  addOnlineLevel,
  describeSeconds,
  ONLINE_BLIND_TEMPLATES,
  scaleBlinds,
  scaleTime,
} from './online-structure.ts'

/**
 * `as const` keeps the keys as literals, so TypeScript checks that each names a template. Applying
 * one replaces the whole list, rows added by hand included, without asking.
 */
const TEMPLATES = [
  { key: 'standard', label: 'Стандарт (10 мин)', name: 'Стандарт' },
  { key: 'turbo', label: 'Турбо (5 мин)', name: 'Турбо' },
  { key: 'hyperTurbo', label: 'Гипер (3 мин)', name: 'Гипер-турбо' },
  { key: 'deepstack', label: 'Deepstack (15 мин)', name: 'Deepstack' },
] as const

/**
 * Factors apply to the list as it stands, so they add up: pressing ×2 twice asks for four times
 * the blinds. The messages are fixed texts and must be changed along with their factor.
 */
const SCALES = [
  { label: 'Блайнды ×0.5', scale: scaleBlinds, factor: 0.5, done: 'Блайнды уменьшены в 2.0 раз' },
  { label: 'Блайнды ×2', scale: scaleBlinds, factor: 2, done: 'Блайнды увеличены в 2 раз' },
  { label: 'Время ×0.5', scale: scaleTime, factor: 0.5, done: 'Время уменьшено' },
  { label: 'Время ×1.5', scale: scaleTime, factor: 1.5, done: 'Время увеличено' },
]

interface OnlineBlindStructureEditorProps {
  blindLevels: StructureLevel[]
  /**
   * Receives the complete new list each time, never a single changed row.
   */
  onBlindLevelsChange: (levels: StructureLevel[]) => void
  /** How long an added level lasts, in seconds. */
  levelDuration: number
  /**
   * Shown as an alert, and it also marks the template buttons as invalid, since choosing a
   * template is one way to put it right.
   */
  error?: React.ReactNode
}

/** The blinds of an online tournament that is being made; nothing is stored before that is. */
export function OnlineBlindStructureEditor(props: OnlineBlindStructureEditorProps) {
  const { blindLevels, onBlindLevelsChange, levelDuration, error } = props
  // Holds the row as it was when the pencil was pressed. While there is none, the edit form isn't
  // rendered.
  const edited = useDialog<StructureLevel>('level')
  // Saving an edited row bypasses this helper, because `EditLevel` shows a message of its own and
  // a second one would appear here.
  const change = (levels: StructureLevel[], told: string) => {
    onBlindLevelsChange(levels)
    toast.success(told)
  }
  // Worked out from the list at each render, so the figures can't lag behind the rows.
  const total = totalLevels(blindLevels)
  return (
    <Stack gap="lg">
      <Figures
        items={[
          ['Уровни', total.levels],
          ['Перерывы', total.breaks],
          ['Время', `${total.minutes} мин`],
          ['Макс BB', formatNumber(total.highestBigBlind)],
        ]}
      />
      {error && (
        <Input.Error size="md" role="alert">
          {error}
        </Input.Error>
      )}
      <Group gap="sm">
        {TEMPLATES.map(({ key, label, name }) => (
          <Button
            key={key}
            variant="default"
            size="sm"
            aria-invalid={Boolean(error)}
            onClick={() => change(ONLINE_BLIND_TEMPLATES[key], `Применён шаблон: ${name}`)}
          >
            {label}
          </Button>
        ))}
      </Group>
      {blindLevels.length > 0 ? (
        <>
          <Group gap="sm">
            Масштаб:
            {SCALES.map(({ label, scale, factor, done }) => (
              <Button
                key={label}
                variant="default"
                size="sm"
                onClick={() => change(scale(blindLevels, factor), done)}
              >
                {label}
              </Button>
            ))}
          </Group>
          <OnlineLevels
            levels={blindLevels}
            time={describeSeconds}
            actions={(row) => (
              <RowActions
                of={`уровень ${row.level}`}
                actions={[
                  { label: 'Редактировать', icon: Pencil, run: () => edited.open(row) },
                  {
                    label: 'Удалить',
                    icon: Trash2,
                    // Rows are told apart by `level`, here and when an edited row is put back, so
                    // the number must be unique across levels and breaks alike. Two rows sharing
                    // one would both be replaced by a single edit.
                    run: () => change(removeRow(blindLevels, row.level), 'Уровень удален'),
                  },
                ]}
              />
            )}
          />
        </>
      ) : (
        <EmptyState title="Выберите шаблон или добавьте уровни вручную" />
      )}
      <Group gap="sm">
        <Button
          variant="default"
          leftSection={<Plus size={18} />}
          onClick={() => change(addOnlineLevel(blindLevels, levelDuration), 'Уровень добавлен')}
        >
          Добавить уровень
        </Button>
        <Button
          variant="default"
          leftSection={<Coffee size={18} />}
          onClick={() => change(addOnlineBreak(blindLevels), 'Перерыв добавлен')}
        >
          Добавить перерыв
        </Button>
      </Group>
      <EditorDialog
        opened={edited.isOpen}
        onClose={edited.close}
        size="md"
        title={edited.subject?.is_break ? 'Редактировать перерыв' : 'Редактировать уровень'}
      >
        {edited.subject && (
          <EditLevel
            row={edited.subject}
            onClose={edited.close}
            onSave={(row) =>
              onBlindLevelsChange(blindLevels.map((other) => (other.level === row.level ? row : other)))
            }
          />
        )}
      </EditorDialog>
    </Stack>
  )
}
