/*
 * Lists the sample endpoints with their method, limit and a test button. A test is played with two
 * toasts, one at once and one after a short wait, and no request goes out. The rows come from
 * `API_ENDPOINTS`, whose paths serve as keys and so must differ from one another.
 */
import { Badge, Button, Code, Group, ScrollArea } from '@mantine/core'
import { useTimeout } from '@mantine/hooks'
import { Shield, Zap } from 'lucide-react'
import { BACKEND_URL } from '@/core/site/settings.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { API_ENDPOINTS } from './api-lists.ts'

/**
 * Looked up by the method of each endpoint, so a new method in the list needs a colour here too.
 */
const COLOURS = { GET: 'live', WS: 'grape' }
const ANSWER_MS = 500

export function Endpoints() {
  // The answer is the same for every endpoint, as nothing is asked. The second line of the toast
  // says so.
  const { start: answerSoon } = useTimeout(
    (name: string) => toast.info(`${name} - 200 OK`, 'Это пример: запрос не отправлен'),
    ANSWER_MS,
  )
  // For `GET /api/tables` this shows "Testing GET /api/tables..." and, 500 ms later, "GET
  // /api/tables - 200 OK".
  const test = (name: string) => {
    toast.info(`Testing ${name}...`)
    answerSoon(name)
  }
  return (
    <Card title="Available API Endpoints" caption={`Base URL: ${BACKEND_URL}`}>
      <ScrollArea.Autosize mah="34rem">
        <RowList rows={API_ENDPOINTS}>
          {({ path, method, description, rateLimit }) => (
            <Row
              key={path}
              leading={
                <Badge color={COLOURS[method]} w="3.5rem">
                  {method}
                </Badge>
              }
              title={<Code>{path}</Code>}
              caption={
                <>
                  <span>{description}</span>
                  <Group gap="xs" wrap="nowrap">
                    <Shield size={14} aria-hidden /> Auth required
                  </Group>
                  <Group gap="xs" wrap="nowrap">
                    <Zap size={14} aria-hidden /> {rateLimit}
                  </Group>
                </>
              }
              actions={
                <Button
                  variant="default"
                  aria-label={`Test ${method} ${path}`}
                  onClick={() => test(`${method} ${path}`)}
                >
                  Test
                </Button>
              }
            />
          )}
        </RowList>
      </ScrollArea.Autosize>
    </Card>
  )
}
