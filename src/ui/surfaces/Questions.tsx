import { Accordion, Text } from '@mantine/core'

interface QuestionsProps {
  items: readonly (readonly [question: string, answer: string])[]
}

/** Questions, each with its answer behind it. */
export const Questions = ({ items }: QuestionsProps) => (
  <Accordion variant="separated">
    {items.map(([question, answer], index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the same question may be asked twice
      <Accordion.Item key={index} value={String(index)}>
        <Accordion.Control>{question}</Accordion.Control>
        <Accordion.Panel>
          <Text>{answer}</Text>
        </Accordion.Panel>
      </Accordion.Item>
    ))}
  </Accordion>
)
