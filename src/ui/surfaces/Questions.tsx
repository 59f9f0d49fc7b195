import { Accordion, Text } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'
import { TypedText } from '../text/TypedText.tsx'

interface QuestionsProps {
  items: readonly (readonly [question: string, answer: string])[]
  /** With them the questions are numbered, too; after the last the first comes again. */
  icons?: readonly LucideIcon[]
}

/** Questions, each with its answer behind it. */
export const Questions = ({ items, icons = [] }: QuestionsProps) => (
  <Accordion variant="separated">
    {items.map(([question, answer], index) => {
      const Icon = icons[index % icons.length]
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same question may be asked twice
        <Accordion.Item key={index} value={String(index)}>
          <Accordion.Control icon={Icon && <Icon size={20} color="var(--accent)" aria-hidden />}>
            {Icon && (
              <Text span c="dimmed" className="figures">
                {String(index + 1).padStart(2, '0')}
              </Text>
            )}{' '}
            <span translate="yes" style={{ overflowWrap: 'anywhere' }}>
              {question}
            </span>
          </Accordion.Control>
          <Accordion.Panel>
            <Text translate="yes">
              <TypedText>{answer}</TypedText>
            </Text>
          </Accordion.Panel>
        </Accordion.Item>
      )
    })}
  </Accordion>
)
