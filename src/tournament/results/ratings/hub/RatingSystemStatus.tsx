/*
 * Asks the backend for its statistics when the page opens and whenever the button is pressed, and
 * takes the outcome as the sign of a working connection. The one query drives the badge, the
 * counts, the warnings and, through its timestamps, a toast for each check that ends.
 * Administrators also get the test tools, whose writes reload this query.
 */
import { Alert, Badge, Button } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { CircleCheck, CircleX, RefreshCw } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { RatingTests } from './RatingTests.tsx'

/**
 * Shows seconds, so that two checks within the same minute can be told apart.
 */
const EXACT = new Intl.DateTimeFormat('ru-RU', { dateStyle: 'short', timeStyle: 'medium' })

/** Whether the backend answers, and what it holds. */
export function RatingSystemStatus() {
  const { isAdmin } = useAuth()
  // This is a check, not ordinary reading: without retries the first failure shows at once, and
  // with no stale time opening the page again asks anew. Returning to the window doesn't start a
  // check, which would otherwise raise a toast each time.
  const check = useQuery({
    queryKey: ['system statistics'],
    queryFn: () => unwrap(backendClient.rpc('get_system_statistics')),
    retry: false,
    staleTime: 0,
    refetchOnWindowFocus: false,
  })
  const { data, isFetching, isError, refetch } = check
  // A failed refetch leaves the earlier data in the query, so having data alone doesn't prove that
  // the last check succeeded.
  const isConnected = Boolean(data) && !isError
  // Success and failure have separate timestamps, and the later one marks the last check to end:
  // data at 1000 and an error at 2000 give 2000, and a success at 3000 then gives 3000.
  useToldOfCheck(Math.max(check.dataUpdatedAt, check.errorUpdatedAt), isError)
  // A failure is dated by when it happened here, a success by the time the backend reports. A
  // missing or unreadable date is falsy and leaves the caption without a time.
  const checkedAt = isError ? check.errorUpdatedAt : data?.last_updated && Date.parse(data.last_updated)
  return (
    <>
      <Card
        title="Статус рейтинговой системы"
        caption={`Проверка соединений и целостности данных • Обновлено: ${checkedAt ? EXACT.format(checkedAt) : ''}`}
        actions={
          <Button
            variant="default"
            leftSection={<RefreshCw size={18} />}
            loading={isFetching}
            onClick={() => refetch()}
          >
            Обновить статус
          </Button>
        }
      >
        <Figures
          items={[
            [
              'База данных',
              data || isError ? <Connection key="connection" isOpen={isConnected} /> : 'Проверяем…',
            ],
            ['Игроки', formatNumber(data?.players_count)],
            ['Турниры', formatNumber(data?.tournaments_count)],
            ['Результаты', formatNumber(data?.game_results_count)],
          ]}
        />
        {isError && (
          <Alert color="danger">Проблема с подключением к базе данных. Проверьте настройки соединения.</Alert>
        )}
        {isConnected && !data?.players_count && (
          <Alert color="warning">
            В системе нет игроков. Добавьте игроков для полноценной работы рейтинговой системы.
          </Alert>
        )}
      </Card>
      {isAdmin && <RatingTests />}
    </>
  )
}

/** Says how each check has ended, also the one that opening the page makes. */
function useToldOfCheck(endedAt: number, hasFailed: boolean) {
  // Starts with the time known at mount, so a result still cached from an earlier visit isn't
  // announced again. On a first visit that is 0, and the first check to end differs from it.
  const told = useRef(endedAt)
  useEffect(() => {
    if (endedAt === told.current) return
    told.current = endedAt
    if (hasFailed) toast.error('Ошибка системы', 'Не удалось проверить статус системы')
    else toast.success('Система работает корректно', 'Все соединения с базой данных активны')
  }, [endedAt, hasFailed])
}

const Connection = ({ isOpen }: { isOpen: boolean }) => {
  const Mark = isOpen ? CircleCheck : CircleX
  return (
    <Badge size="lg" color={isOpen ? 'live' : 'danger'} leftSection={<Mark size={16} />}>
      {isOpen ? 'Подключена' : 'Отключена'}
    </Badge>
  )
}
