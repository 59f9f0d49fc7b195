/*
 * Draws the reply to a page analysis: the score with its verdict, the recommended texts, the
 * analysis in full, and its issues and suggestions as lists. Each part depends on its own member
 * of the reply, so a partial reply still shows what it has. An analysis that comes as plain text
 * has no lists to take out and appears just in full.
 */
import { Badge, Group, SimpleGrid, Text } from '@mantine/core'
import { CircleCheck, TriangleAlert } from 'lucide-react'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { type SeoAnalyzerReply, splitKeywords } from './analysis.ts'
import { PointList } from './PointList.tsx'
import { AnyValue } from './SeoAdvice.tsx'

/**
 * The lower bounds belong to the band: 80 gives «Отлично», 79 and 60 give «Хорошо», 59 gives
 * «Нужна работа». The colours have to be theme colours with shades, since the score is drawn in
 * `live.4` and the like.
 */
const bandOf = (score = 0) =>
  score >= 80
    ? { color: 'live', label: 'Отлично' }
    : score >= 60
      ? { color: 'warning', label: 'Хорошо' }
      : { color: 'danger', label: 'Нужна работа' }

/** How good a page is, what is wrong with it, and what it should say. */
export function SeoAnalysis({ reply: { score, analysis, recommendations } }: { reply: SeoAnalyzerReply }) {
  // Compared with undefined and not tested for truth, because a score of 0 is a result that has to
  // be shown.
  if (score === undefined && !analysis && !recommendations) return null
  const band = bandOf(score)
  // Both lists fall back to empty, for a text as well as for an object without them, so their
  // lengths can be read below. They are taken out in addition: the full analysis still prints them
  // as JSON.
  const { issues = [], suggestions = [] } = typeof analysis === 'object' ? analysis : {}
  return (
    <>
      <Card
        title="SEO Оценка"
        caption="Общая оценка оптимизации для Яндекса"
        actions={
          <Group gap="md">
            {score !== undefined && (
              <Text span className="display" fz="var(--figure-md)" lh={1} c={`${band.color}.4`}>
                {score}
              </Text>
            )}
            <Badge size="lg" color={band.color}>
              {band.label}
            </Badge>
          </Group>
        }
      />
      {recommendations && (
        <Card title="AI Рекомендации">
          <Facts
            items={[
              ['Рекомендуемый Title', recommendations.title],
              ['Рекомендуемое Description', recommendations.description],
              ['H1 заголовок', recommendations.h1],
              ['Ключевые слова', recommendations.keywords && <Keywords text={recommendations.keywords} />],
            ]}
          />
        </Card>
      )}
      {analysis && (
        <Card title="Детальный анализ">
          <AnyValue value={analysis} />
        </Card>
      )}
      {(issues.length > 0 || suggestions.length > 0) && (
        <SimpleGrid minColWidth="18rem" autoFlow="auto-fit">
          {issues.length > 0 && (
            <Card title="Найденные проблемы">
              <PointList icon={TriangleAlert} colour="var(--warning)" points={issues} />
            </Card>
          )}
          {suggestions.length > 0 && (
            <Card title="Рекомендации">
              <PointList icon={CircleCheck} colour="var(--live)" points={suggestions} />
            </Card>
          )}
        </SimpleGrid>
      )}
    </>
  )
}

/**
 * The set removes repeated keywords, which would add nothing and would also clash as React keys.
 */
const Keywords = ({ text }: { text: string }) => (
  <Group gap="xs">
    {[...new Set(splitKeywords(text))].map((word) => (
      <Badge key={word} variant="default" tt="none">
        {word}
      </Badge>
    ))}
  </Group>
)
