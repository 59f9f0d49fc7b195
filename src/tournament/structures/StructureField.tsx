/*
 * Edits the levels of a structure inside a larger form, with the levels themselves held by the
 * parent. A quick structure or a stored template replaces them all through onChange, while
 * LevelList changes them row by row through the same callback. With no levels the list and the
 * totals give way to an empty state that offers the classic preset. The picker for stored
 * templates is a dialog whose open state is the one thing kept here.
 */
import { Button, Stack, Text } from '@mantine/core'
import { FolderOpen, Save } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { BLIND_PRESETS, type ReadyStructure } from './generator/presets.ts'
import { LevelList } from './levels/LevelList.tsx'
import { type ChangeLevels, readLevels, type StructureLevel, totalLevels } from './levels/levels.ts'
import type { StructureTemplate } from './queries.ts'
import { StructureCards } from './StructureCards.tsx'
import classes from './StructureField.module.css'
import { SOURCE_BADGES, structureCards } from './structure-cards.ts'

interface StructureFieldProps {
  levels: StructureLevel[]
  /**
   * Takes a function that gives the new levels, not the levels themselves, so that a parent can
   * run it on its latest state, as setState does.
   */
  onChange: ChangeLevels
  /** Structures that one tap applies. */
  quick?: readonly ReadyStructure[]
  /** Stored structures to load a copy of. */
  templates?: readonly StructureTemplate[]
  /** Keeps the levels as a template, whatever becomes of them here. */
  onKeep?: () => void
  /** How long an added level lasts. */
  levelSeconds?: number
  /** The level that is played right now. */
  currentLevel?: number
  /** Why it can't be stored. */
  error?: ReactNode
  /** Heading of the quick structures. */
  quickTitle?: string
  /** Heading of the stored ones. */
  loadTitle?: string
  /** What is said of a quick structure once it is applied, if anything. */
  applied?: (structure: ReadyStructure) => readonly [title: string, text?: string] | undefined
  /** What is said of a loaded one. */
  loaded?: (structure: ReadyStructure) => readonly [title: string, text?: string]
}

/** A structure as a part of something that is being edited: nothing is stored until that is. */
export function StructureField({
  levels,
  onChange,
  quick = Object.values(BLIND_PRESETS),
  templates,
  onKeep,
  levelSeconds,
  currentLevel,
  error,
  quickTitle = 'Быстрые шаблоны:',
  loadTitle = 'Загрузить шаблон структуры',
  applied = ({ name }) => [`Шаблон «${name}» применён`],
  loaded = ({ name }) => [`Шаблон «${name}» загружен`],
}: StructureFieldProps) {
  // The button that opens the picker depends on "templates" being passed at all. An empty list
  // still shows the button, and the dialog then says that there are no templates; without the prop
  // there is no button.
  const [isPicking, setIsPicking] = useState(false)
  const apply = (structure: ReadyStructure) => {
    // The function ignores the current levels, so whatever was there is replaced and not merged.
    // The ready structure goes through readLevels first, as stored templates do, which gives the
    // list one form of level to work with.
    onChange(() => readLevels(structure.levels))
    const said = applied(structure)
    // An "applied" that returns undefined keeps this quiet, for a parent that needs no message.
    // Otherwise the pair is spread into the toast as its title and optional text.
    if (said) toast.success(...said)
  }
  // Differs from apply in two ways: it closes the picker, and it has a message in every case,
  // since "loaded" can't return undefined. It receives a card from StructureCards, which serves as
  // a ready structure because it has a name and levels.
  const load = (structure: ReadyStructure) => {
    onChange(() => readLevels(structure.levels))
    setIsPicking(false)
    toast.success(...loaded(structure))
  }
  // Worked out from the levels on each render, so the figures can't drift from the list below.
  // Breaks are counted apart from levels, and the time is shown as approximate minutes.
  const total = totalLevels(levels)
  return (
    <Stack gap="lg">
      <div className={classes.head}>
        <div className={classes.templates} data-buttons>
          <Text c="dimmed" size="sm">
            {quickTitle}
          </Text>
          {quick.map((structure) => (
            <Button
              key={structure.id ?? structure.name}
              variant="default"
              size="sm"
              maw="16rem"
              onClick={() => apply(structure)}
            >
              {structure.name}
            </Button>
          ))}
          {templates && (
            <Button
              variant="default"
              size="sm"
              leftSection={<FolderOpen size={16} />}
              onClick={() => setIsPicking(true)}
            >
              Загрузить
            </Button>
          )}
          {onKeep && (
            <Button
              variant="default"
              size="sm"
              title="Сохранить как шаблон"
              leftSection={<Save size={16} />}
              onClick={onKeep}
            >
              Сохранить
            </Button>
          )}
        </div>
        {levels.length > 0 && (
          <div className={classes.totals}>
            <Figures
              isPlain
              items={[
                ['Уровней', total.levels],
                ['Перерывов', total.breaks],
                ['Общее время', `~${total.minutes} мин`],
              ]}
            />
          </div>
        )}
      </div>
      {levels.length > 0 ? (
        <LevelList
          levels={levels}
          onChange={onChange}
          levelSeconds={levelSeconds}
          currentLevel={currentLevel}
          error={error}
        />
      ) : (
        <EmptyState title="Структура не задана" text="Выберите быстрый шаблон выше или загрузите из БД.">
          <Button onClick={() => apply(BLIND_PRESETS.classic)}>
            Применить «{BLIND_PRESETS.classic.name}»
          </Button>
        </EmptyState>
      )}
      <EditorDialog
        opened={isPicking}
        onClose={() => setIsPicking(false)}
        title={loadTitle}
        text="Выберите готовый шаблон структуры блайндов"
      >
        <Stack px="lg" pb="lg">
          <StructureCards
            cards={structureCards(templates ?? [], SOURCE_BADGES)}
            onChoose={load}
            action="Применить"
          />
          {!templates?.length && <Text c="dimmed">Нет пользовательских шаблонов</Text>}
        </Stack>
      </EditorDialog>
    </Stack>
  )
}
