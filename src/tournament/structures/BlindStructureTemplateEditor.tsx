/*
 * Edits a reusable blind structure: its name, description and levels, all kept in local state
 * until the form is submitted. The levels can be changed by hand or by preset through
 * StructureField, or replaced by the generator, whose parameters belong to the parent. Submitting
 * passes the result through structureToStore to onSave; storing it and closing the dialog are left
 * to the parent.
 */
import { Button, TextInput } from '@mantine/core'
import { Sparkles } from 'lucide-react'
import { useCallback, useState } from 'react'
import { DialogForm } from '@/ui/DialogForm.tsx'
import { toast } from '@/ui/toast.ts'
import { GeneratorPanel } from './GeneratorPanel.tsx'
import { type GeneratorParameters, generateBlindStructure } from './generator.ts'
import { TEMPLATE_GENERATOR } from './generator-panel.ts'
import type { ChangeLevels } from './LevelList.tsx'
import { totalLevels } from './levels.ts'
import { levelsOrClassic } from './presets.ts'
import type { StructureTemplate } from './queries.ts'
import { StructureField } from './StructureField.tsx'
import { countedLevels, structureToStore } from './templates.ts'

interface BlindStructureTemplateEditorProps {
  /** Without one a new structure is made. */
  structure: StructureTemplate | undefined
  /** What the generator was last asked for. */
  parameters: GeneratorParameters
  onParametersChange: (parameters: GeneratorParameters) => void
  isSaving: boolean
  onCancel: () => void
  onSave: (structure: ReturnType<typeof structureToStore>) => void
}

export function BlindStructureTemplateEditor({
  structure,
  parameters,
  onParametersChange,
  isSaving,
  onCancel,
  onSave,
}: BlindStructureTemplateEditorProps) {
  // These initial values are read on the first render only. A different structure passed to a
  // mounted editor would not replace what is in the fields, so the editor has to be mounted anew
  // for it.
  const [name, setName] = useState(structure?.name ?? '')
  const [description, setDescription] = useState(structure?.description ?? '')
  const [levels, setLevels] = useState(() => levelsOrClassic(structure?.levels))
  const [isGenerating, setIsGenerating] = useState(false)
  const [isNameMissing, setIsNameMissing] = useState(false)
  // Hands the updater function on to setLevels, so a change works on the latest levels even when
  // several come in a row. useCallback keeps the function the same between renders.
  const changeLevels = useCallback<ChangeLevels>((apply) => setLevels(apply), [])

  const generate = () => {
    const generated = generateBlindStructure(parameters)
    // The generated structure replaces the levels, the name and the description together,
    // including anything typed before. It is still just local state and goes nowhere until the
    // form is submitted.
    setLevels(generated.levels)
    setName(generated.name)
    setDescription(generated.description)
    setIsGenerating(false)
    toast.success(`Структура сгенерирована: ${countedLevels(totalLevels(generated.levels).levels)}`)
  }
  const submit = () => {
    // A name of spaces counts as missing. The error is worked out on submit, so it stays while the
    // name is being typed and goes at the next submit with a name.
    setIsNameMissing(!name.trim())
    const is_default = structure?.is_default ?? false
    if (name.trim()) onSave(structureToStore({ name, description, levels, is_default }))
  }
  return (
    <DialogForm action="Сохранить" onSubmit={submit} onCancel={onCancel} isBusy={isSaving}>
      <TextInput
        label="Название"
        withAsterisk
        data-autofocus
        placeholder="Турбо 10 мин"
        error={isNameMissing && 'Введите название'}
        value={name}
        onChange={(event) => setName(event.currentTarget.value)}
      />
      <TextInput
        label="Описание"
        placeholder="Краткое описание"
        value={description}
        onChange={(event) => setDescription(event.currentTarget.value)}
      />
      <Button
        variant="default"
        leftSection={<Sparkles size={18} />}
        aria-expanded={isGenerating}
        onClick={() => setIsGenerating(!isGenerating)}
      >
        ИИ Генератор
      </Button>
      {isGenerating && (
        <GeneratorPanel
          title="Генерация структуры по параметрам турнира"
          inputs={TEMPLATE_GENERATOR.inputs}
          parameters={parameters}
          onChange={onParametersChange}
          onGenerate={generate}
        />
      )}
      <StructureField
        levels={levels}
        onChange={changeLevels}
        quickTitle="Пресеты:"
        applied={(name) => `Пресет «${name}» применён`}
      />
    </DialogForm>
  )
}
