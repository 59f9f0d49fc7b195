/*
 * Draws the entries of MINI_APP_FAQ as cards in their given order, numbered by position: the first
 * reads 01, the tenth would read 10, and moving an entry renumbers its neighbours.
 */
import { Text } from '@mantine/core'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { MINI_APP_FAQ } from './questions.ts'

/**
 * The icon is renamed to `Icon` because JSX takes a lower-case tag for an HTML element.
 */
export default function MiniAppQaTab() {
  return (
    <PublicPage width="text">
      <SectionHeading level={1} title="Q&A" caption="Вопросы и ответы" />
      {MINI_APP_FAQ.map(({ icon: Icon, question, answer }, index) => (
        <Card
          key={question}
          title={
            <>
              <Text span c="dimmed" className="figures">
                {String(index + 1).padStart(2, '0')}
              </Text>{' '}
              {question}
            </>
          }
          actions={<Icon size={20} aria-hidden />}
        >
          <Text>{answer}</Text>
        </Card>
      ))}
    </PublicPage>
  )
}
