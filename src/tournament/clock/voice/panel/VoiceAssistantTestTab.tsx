/*
 * Runs the listed voice checks, singly or in a row, and collects what each reported. A check
 * receives the selected tournament, the announcer and the listen function; the text it returns
 * becomes a good result, and an error it throws becomes a bad one. The name of the running check
 * is shared state: it disables the start buttons and feeds the status line. Results stay in the
 * order in which the checks ended.
 */
import { Button, Loader } from '@mantine/core'
import { CircleCheck, CircleX, Mic } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { pause } from '@/core/pause.ts'
import { failureText } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatTime } from '@/ui/text/format.ts'
import { CHECKS, type Check } from '../checks.ts'
import { useListening } from '../use-listening.ts'
import { useVoiceAnnouncements } from '../use-voice-announcements.ts'
import classes from './VoiceAssistantTestTab.module.css'

interface Result {
  name: string
  /**
   * False only when the check threw or its promise was rejected.
   */
  isGood: boolean
  message: string
  /**
   * Backend time in milliseconds. It is shown in the row and also makes the row's key differ when
   * the same check runs again.
   */
  at: number
}

/**
 * The prompt shown while listening names 3 seconds in words, so the two have to change together.
 */
const LISTENING_MS = 3000

/** Tries out speaking and listening part by part, before an evening depends on them. */
export function VoiceAssistantTestTab({
  selectedTournament,
}: {
  selectedTournament: Tables<'tournaments'> | undefined
}) {
  const announcer = useVoiceAnnouncements()
  // The checks get this very listen function, which is why the phase here can tell when to ask the
  // person to speak.
  const { phase, listen } = useListening(LISTENING_MS)
  const [results, setResults] = useState<Result[]>([])
  const [running, setRunning] = useState<string | null>(null)
  const isListening = phase === 'listening'

  // The check's own run function shadows this one inside the body, so the call below starts the
  // check and does not recurse.
  async function run({ name, failed, run }: Check) {
    setRunning(name)
    // Appends to the latest state and not to the results of the render that began the run. In a
    // full run all the checks share one closure, so a plain copy would keep only the last result.
    const add = (isGood: boolean, message: string) =>
      setResults((past) => [...past, { name, isGood, message, at: backendNow() }])
    try {
      // The await has to stay inside the try: it is what brings a rejected promise to the catch
      // below.
      add(true, await run({ tournament: selectedTournament, announcer, listen }))
    } catch (error) {
      // With a prefix the message reads "prefix: reason"; without one it is the reason alone.
      add(false, failed ? `${failed}: ${failureText(error)}` : failureText(error))
    }
    // Reached after success and failure alike, because the catch does not throw again. That is
    // also why one failed check does not end a full run.
    setRunning(null)
  }

  async function runAll() {
    setResults([])
    toast.info('Запускаю все тесты...')
    for (const check of CHECKS) {
      // Only undefined leaves a check out of the full run; a pause of 0 keeps it in. Checks left
      // out here still have their own button.
      if (check.pauseMs === undefined) continue
      // Awaited one by one, so two checks of this run never speak or listen at the same time.
      await run(check)
      await pause(check.pauseMs)
    }
    // Says that the run is over, not that the checks passed.
    toast.success('Все тесты завершены')
  }

  return (
    <div className={classes.layout}>
      <Card title="Тестирование голосового ассистента">
        <div className={classes.checks}>
          {CHECKS.map((check) => (
            <Button
              key={check.name}
              variant="default"
              disabled={running !== null}
              leftSection={check.name === 'Speech Recognition' && <Mic size={18} />}
              onClick={() => run(check)}
            >
              {check.button}
            </Button>
          ))}
        </div>
        <div className={classes.all}>
          <Button disabled={running !== null} onClick={runAll}>
            Запустить все тесты
          </Button>
          <Button variant="default" disabled={!results.length} onClick={() => setResults([])}>
            Очистить
          </Button>
        </div>
        {running && (
          <p className={classes.running} role="status">
            <Loader size="sm" />
            {isListening
              ? 'Говорите в течение 3 секунд для теста распознавания...'
              : `Выполняется тест: ${running}`}
          </p>
        )}
      </Card>
      {results.length > 0 && (
        <Card title="Результаты тестов">
          <RowList rows={results}>
            {({ name, isGood, message, at }) => (
              <Row
                key={`${name} ${at}`}
                leading={
                  isGood ? (
                    <CircleCheck size={20} color="var(--live)" aria-label="Успех" />
                  ) : (
                    <CircleX size={20} color="var(--danger)" aria-label="Ошибка" />
                  )
                }
                title={name}
                caption={message}
                figure={formatTime(at)}
              />
            )}
          </RowList>
        </Card>
      )}
      {selectedTournament && (
        <Card title="Выбранный турнир">
          <dl className={classes.tournament}>
            <dt>Название:</dt>
            <dd>{selectedTournament.name}</dd>
            <dt>Статус:</dt>
            <dd>{selectedTournament.status}</dd>
            <dt>Уровень:</dt>
            <dd>{selectedTournament.current_level ?? '—'}</dd>
            <dt>ID:</dt>
            <dd>{selectedTournament.id}</dd>
          </dl>
        </Card>
      )}
    </div>
  )
}
