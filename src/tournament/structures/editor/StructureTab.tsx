/*
 * Offers the ways to give a new tournament its whole blind structure at once: a card, no structure
 * at all, or the generator. Each way ends in `onChoose` with levels and a key, and the choice
 * itself is held by the parent. The badge and the selected card are both derived from that choice.
 */
import { Badge, Button, Text } from '@mantine/core'
import { Sparkles } from 'lucide-react'
import { useState } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { GeneratorPanel } from '../generator/GeneratorPanel.tsx'
import { type GeneratorParameters, generateBlindStructure } from '../generator/generator.ts'
import { TOURNAMENT_GENERATOR, withTournamentStacks } from '../generator/generator-panel.ts'
import { describeLength } from '../levels/level-texts.ts'
import type { StructureTemplate } from '../queries.ts'
import { StructureCards } from '../StructureCards.tsx'
import { CHOICE_BADGES, structureCards } from '../structure-cards.ts'
import { NO_STRUCTURE, type StructureChoice } from './structure-choice.ts'

/** What they are known for. */
const PRESET_WORDS = {
  express: 'EPT-стиль ~3ч — 12 мин/уровень, анте с 2-го',
  classic: 'WSOP-стиль ~5ч — 20 мин/уровень, анте с 2-го',
  deep: 'EPT Main ~6ч — 25 мин/уровень, анте с 3-го',
}

interface StructureTabProps {
  choice: StructureChoice
  onChoose: (choice: StructureChoice) => void
  templates: readonly StructureTemplate[]
  /** The stacks that a generated structure has to fit. */
  stacks: Parameters<typeof withTournamentStacks>[1]
  /** What the generator was last asked for. */
  parameters: GeneratorParameters
  /**
   * The typed parameters belong to the parent, so folding the generator panel or leaving the tab
   * doesn't lose them.
   */
  onParametersChange: (parameters: GeneratorParameters) => void
}

/** Chooses a whole structure for a new tournament. */
export function StructureTab({
  choice,
  onChoose,
  templates,
  stacks,
  parameters,
  onParametersChange,
}: StructureTabProps) {
  const [isGenerating, setIsGenerating] = useState(false)

  const generate = () => {
    // The tournament's stacks are merged in at the moment of the press. The merged parameters
    // aren't handed to `onParametersChange`, so a later change of the stacks counts the next time.
    const { levels } = generateBlindStructure(withTournamentStacks(parameters, stacks))
    // Edited levels and NO_STRUCTURE carry an empty key; a key of its own tells generated levels
    // from both.
    onChoose({ levels, key: '__ai' })
    toast.success('Структура сгенерирована', describeLength(levels))
  }
  // Read from the levels, not from the key: a structure of 20 edited levels has the key '' and
  // still counts as chosen.
  const isNone = !choice.levels.length
  return (
    <>
      <SectionHeading level={3} title="Выберите структуру блайндов">
        <Badge color={isNone ? 'gray' : 'accent'}>{isNone ? 'Не выбрано' : 'Выбрано'}</Badge>
      </SectionHeading>
      <StructureCards
        cards={structureCards(templates, CHOICE_BADGES, PRESET_WORDS)}
        chosenKey={choice.key}
        onChoose={({ key, name, levels }) => {
          // Levels and key have to go up together, as the key is what marks the card that the
          // levels came from.
          onChoose({ levels, key })
          toast.success(`Структура «${name}» выбрана`, describeLength(levels))
        }}
      />
      {!templates.length && <Text c="dimmed">Создайте свои шаблоны в разделе «Шаблоны → Структуры»</Text>}
      <Card
        title="Без структуры (настроить вручную)"
        level={4}
        isSelected={isNone}
        onClick={() => onChoose(NO_STRUCTURE)}
      />
      <Button
        variant="default"
        leftSection={<Sparkles size={18} />}
        aria-expanded={isGenerating}
        onClick={() => setIsGenerating(!isGenerating)}
      >
        ИИ Генератор структуры
      </Button>
      {isGenerating && (
        <GeneratorPanel
          title="Генерация по параметрам"
          inputs={TOURNAMENT_GENERATOR.inputs}
          parameters={parameters}
          onChange={onParametersChange}
          onGenerate={generate}
        />
      )}
    </>
  )
}
