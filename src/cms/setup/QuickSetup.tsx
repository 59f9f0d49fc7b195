/*
 * Fills a site that has no content with its first texts at one click. The run walks through the
 * groups for display, asking before each step's end whether content has appeared, and writes
 * everything in a single call afterwards. The step and the outcome drive the list, the progress
 * bar and the messages. Any existing row of cms_content makes the setup needless.
 */
import { Alert, Badge, Button, Progress, Stack, Text } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { CircleCheck, Zap } from 'lucide-react'
import { useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { pause } from '@/core/pause.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { addContent, describeCreated, ITEMS, SITE_CONTENT_KEY } from '../content.ts'
import { itemsOf, QUICK_SETUP_GROUPS } from './base-content.ts'

/**
 * Built once when the module loads; the badge counts the same list that is written.
 */
const CONTENT = QUICK_SETUP_GROUPS.flatMap(itemsOf)
/**
 * With four groups a run waits at least 1600 ms before it writes.
 */
const STEP_MS = 400

/**
 * One row is enough to answer, so no more are fetched. Neither page nor state is looked at: a
 * single inactive text counts as content, too.
 */
const hasContent = async () =>
  (await unwrap(backendClient.from('cms_content').select('id').limit(1))).length > 0

/** Gives a site without any texts its first ones. */
export default function QuickSetup() {
  // Not reset when a run ends, so whatever reads it for display also checks isRunning.
  const [step, setStep] = useState(0)
  // Undefined until a run has found or written something; a failed write leaves it so, and the
  // button can be pressed again.
  const [outcome, setOutcome] = useState<'created' | 'existed'>()
  // The key begins with SITE_CONTENT_KEY, and React Query matches keys by their beginning, so a
  // reload of the site's content asks this again.
  const { data: isFilled } = useQuery({ queryKey: [...SITE_CONTENT_KEY, 'any'], queryFn: hasContent })
  const [run, isRunning] = useWrite(
    async () => {
      // Nothing is written inside the loop. Stopping at any step therefore leaves no half-filled
      // site.
      for (const index of QUICK_SETUP_GROUPS.keys()) {
        setStep(index)
        await pause(STEP_MS)
        // Asked each time: somebody else may press the same button meanwhile.
        if (await hasContent()) {
          // The empty result makes done return undefined, so this notice isn't followed by one
          // about success.
          setOutcome('existed')
          toast.info('Контент уже существует', 'Быстрая настройка не требуется — контент уже создан.')
          return []
        }
      }
      const created = await addContent(CONTENT)
      setOutcome('created')
      return created
    },
    {
      reloads: [SITE_CONTENT_KEY],
      done: ({ length }) => (length ? ['Настройка завершена', describeCreated(length)] : undefined),
      failed: 'Не удалось создать базовый контент',
    },
  )
  const isCreated = outcome === 'created'
  // After a successful run isFilled turns true as well, so isCreated has to rule the warning out.
  // While the first answer is still awaited isFilled is undefined, and the button stays enabled.
  const isNeedless = !isCreated && !isRunning && (outcome === 'existed' || isFilled)
  // The steps fill 90 percent and the rest is left for the write itself. With four groups the bar
  // shows 23, 45, 68 and 90, and stays at 90 until addContent has finished.
  const percent = Math.round(((step + 1) / QUICK_SETUP_GROUPS.length) * 90)
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title={isCreated ? 'Настройка завершена' : 'Быстрая настройка'}
        caption={
          isCreated
            ? 'Базовый контент сайта создан'
            : 'Создайте базовый контент для всех разделов сайта одним кликом'
        }
      />
      {isNeedless && (
        <Alert color="warning" title="Контент уже создан">
          Используйте редакторы страниц для изменения контента
        </Alert>
      )}
      <Card
        title={isCreated ? 'Всё готово!' : 'Что будет создано'}
        actions={
          <Badge variant="default" tt="none">
            {counted(CONTENT.length, ITEMS)}
          </Badge>
        }
      >
        {isCreated && (
          <Text>{describeCreated(CONTENT.length)}. Перейдите в редакторы страниц для настройки.</Text>
        )}
        <RowList rows={QUICK_SETUP_GROUPS}>
          {(group) => {
            // Found by identity, which works because the rows are the very objects of
            // QUICK_SETUP_GROUPS.
            const index = QUICK_SETUP_GROUPS.indexOf(group)
            // At step 2 the groups 0 and 1 are ticked and group 2 is marked as current. Once
            // created, all are ticked whatever the step.
            const isDone = isCreated || (isRunning && index < step)
            const isCurrent = isRunning && index === step
            const Icon = isDone ? CircleCheck : group.icon
            return (
              <Row
                key={group.label}
                leading={<Icon size={20} aria-hidden color={isDone ? 'var(--live)' : undefined} />}
                title={
                  <Text inherit span c={isDone && isRunning ? 'dimmed' : undefined}>
                    {group.label}
                  </Text>
                }
                caption={group.description}
                figure={
                  <>
                    {isCurrent && <LiveDot />} {counted(itemsOf(group).length, ITEMS)}
                  </>
                }
                isSelected={isCurrent}
              />
            )
          }}
        </RowList>
      </Card>
      {isRunning && (
        <Card title="Создание контента..." actions={`${percent}%`}>
          <Progress value={percent} aria-label="Создано" />
        </Card>
      )}
      {!isCreated && (
        <Button
          size="lg"
          ml="auto"
          w="var(--submit-width, 100%)"
          leftSection={<Zap size={18} aria-hidden />}
          disabled={isRunning || isNeedless}
          onClick={run}
        >
          {isRunning ? 'Создание контента...' : 'Создать базовый контент'}
        </Button>
      )}
    </Stack>
  )
}
