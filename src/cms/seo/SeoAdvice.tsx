/*
 * Shows an analysis reply without knowing its members beforehand: the analysis first, then each
 * recommendation under a heading made from its key. `AnyValue` draws both, so a new member in the
 * reply needs no change here.
 */
import { Code, Stack, Text } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { SeoAnalyzerReply } from './analysis.ts'

interface SeoAdviceProps {
  reply: SeoAnalyzerReply
  title: string
  analysisTitle: string
  recommendationsTitle: string
}

/**
 * Makes a heading from a key: `meta_title` becomes "meta title", then "Meta Title:".
 */
const headingOf = (name: string) =>
  `${name.replace('_', ' ').replace(/(^|\s)\S/g, (start) => start.toUpperCase())}:`

/** Whatever an analysis brings, member by member. */
export function SeoAdvice({ reply, title, analysisTitle, recommendationsTitle }: SeoAdviceProps) {
  const recommendations = Object.entries(reply.recommendations ?? {})
  // Nothing to show means no card at all, rather than an empty one. A reply with just a score
  // counts as nothing here, since the score isn't drawn.
  if (!reply.analysis && !recommendations.length) return null
  return (
    <Card title={title}>
      {reply.analysis && (
        <section>
          <SectionHeading level={4} title={analysisTitle} />
          <AnyValue value={reply.analysis} />
        </section>
      )}
      {recommendations.length > 0 && (
        <Stack gap="md" component="section">
          <SectionHeading level={4} title={recommendationsTitle} />
          {recommendations.map(([name, value]) => (
            <div key={name}>
              <b>{headingOf(name)}</b>
              <AnyValue value={value} />
            </div>
          ))}
        </Stack>
      )}
    </Card>
  )
}

/** Services say what they like: a text as it is, all else as JSON. */
export const AnyValue = ({ value }: { value: unknown }) =>
  typeof value === 'string' ? (
    <Text style={{ whiteSpace: 'pre-wrap' }}>{value}</Text>
  ) : (
    <Code block>{JSON.stringify(value, null, 2)}</Code>
  )
