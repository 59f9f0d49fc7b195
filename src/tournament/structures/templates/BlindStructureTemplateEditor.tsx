/*
 * Edits a blind structure template, or makes a new one, in a single form. Typed text, level
 * changes and the generator all write into the same form values, and nothing is stored until the
 * form is submitted. A successful save reloads the template lists and closes the editor.
 */
import { Button, TextInput } from '@mantine/core'
import { Sparkles } from 'lucide-react'
import { useCallback, useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { storeStructureTemplate } from '../actions.ts'
import { GeneratorPanel } from '../generator/GeneratorPanel.tsx'
import { type GeneratorParameters, generateBlindStructure } from '../generator/generator.ts'
import { TEMPLATE_GENERATOR } from '../generator/generator-panel.ts'
import { levelsOrClassic } from '../generator/presets.ts'
import { countedLevels } from '../levels/level-texts.ts'
import { type ChangeLevels, describeFault, totalLevels } from '../levels/levels.ts'
import { type StructureTemplate, structureTemplatesKey } from '../queries.ts'
import { StructureField } from '../StructureField.tsx'
import { structureToStore } from './templates.ts'

interface BlindStructureTemplateEditorProps {
  /** Without one a new structure is made. */
  structure: StructureTemplate | undefined
  /** What the generator was last asked for. */
  parameters: GeneratorParameters
  /**
   * The parameters are held by the caller, so they outlast the generator panel, which is unmounted
   * whenever it is folded.
   */
  onParametersChange: (parameters: GeneratorParameters) => void
  /** The club that owns it; null for the platform. */
  clubId: string | null
  onClose: () => void
}

export function BlindStructureTemplateEditor({
  structure,
  parameters,
  onParametersChange,
  clubId,
  onClose,
}: BlindStructureTemplateEditorProps) {
  // Without a structure the name and description start empty. A name of spaces alone is refused,
  // and the levels are checked by `describeFault`.
  const form = useSubmitForm({
    of: structure?.id,
    stored: {
      name: structure?.name ?? '',
      description: structure?.description ?? '',
      levels: levelsOrClassic(structure?.levels),
    },
    validate: { name: (name) => (name.trim() ? null : 'Введите название'), levels: describeFault },
    submit: (_, typed, id) => {
      // The form has no field for this mark, so it is carried over from the stored structure; a
      // new one is never a default.
      const is_default = structure?.is_default ?? false
      // An existing structure keeps its id, and only a new one takes the id that the form hands
      // over. The structure as it was loaded goes along as the second argument.
      return storeStructureTemplate(
        { ...structureToStore({ ...typed, is_default }), clan_id: clubId, id: structure?.id ?? id },
        structure,
      )
    },
    reloads: [structureTemplatesKey],
    done: 'Структура сохранена',
    onDone: onClose,
  })
  // Taken out of the form so that the callback below depends on this function alone, not on the
  // whole form object.
  const { set } = form
  const [isGenerating, setIsGenerating] = useState(false)
  // Applies a change to the levels the form holds at that moment rather than to those of an
  // earlier render, so successive changes build on each other.
  const changeLevels = useCallback<ChangeLevels>(
    (apply) => set(({ levels }) => ({ levels: apply(levels) })),
    [set],
  )

  // Replaces the name, description and levels together, including whatever was typed before, then
  // folds the panel. The result is still only a draft in the form, so cancelling leaves the stored
  // structure as it was.
  const generate = () => {
    const generated = generateBlindStructure(parameters)
    const { name, description, levels } = generated
    set({ name, description, levels })
    setIsGenerating(false)
    toast.success(`Структура сгенерирована: ${countedLevels(totalLevels(generated.levels).levels)}`)
  }
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose}>
      <TextInput
        label="Название"
        withAsterisk
        data-autofocus
        placeholder="Турбо 10 мин"
        {...form.field('name')}
      />
      <TextInput label="Описание" placeholder="Краткое описание" {...form.field('description')} />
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
        levels={form.values.levels}
        onChange={changeLevels}
        error={form.errors.levels}
        quickTitle="Пресеты:"
        applied={({ name }) => [`Пресет «${name}» применён`]}
      />
    </SubmitForm>
  )
}
