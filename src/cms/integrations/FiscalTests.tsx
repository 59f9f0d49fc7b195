/*
 * Lets an administrator try the fiscal account and send a sample receipt with the values now in
 * the form, and sums up how complete the setup is. The connection test keeps its last answer in
 * `result`, which the alert shows, while `useWrite` reports success or failure separately. The
 * status card mixes stored keys with form values, so it can change before anything is saved.
 */
import { Alert, Badge, Button, Code, Group, Text } from '@mantine/core'
import { useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { type FiscalValues, hasKeys, type StoredFiscal, type TestResult, testFiscal } from './fiscal.ts'

export function FiscalTests({ stored, values }: { stored: StoredFiscal; values: FiscalValues }) {
  const { inn, test_mode, tax_system, organization_email } = values
  const [result, setResult] = useState<TestResult>()
  // There are three outcomes: an accepted account, a refusal that the service explains, and a call
  // that fails. Each ends in a new `result`, but only the first returns normally and so counts as
  // done.
  const [test, isTesting] = useWrite(
    async () => {
      // Clears the earlier answer, so that it isn't taken for the outcome of the test now running.
      setResult(undefined)
      // A failed call has no answer to show, so a result without `response` is made up for the
      // alert. The error is thrown on, otherwise `useWrite` would take the test as done.
      const answer = await testFiscal(values).catch((error) => {
        setResult({ success: false, message: 'Ошибка тестирования подключения' })
        throw error
      })
      // This must come before the throw below: a refusal still has a message and perhaps a
      // response worth showing in the alert.
      setResult(answer)
      if (!answer.success) throw new Refused(answer.message)
      return answer
    },
    { done: ({ message }) => ['Подключение успешно', message], failed: 'Ошибка подключения' },
  )
  // The sample has one item, and its price times quantity (100 × 1) equals `amount`; change them
  // together. The address, tax system and mode come from the form, saved or not.
  const [sendReceipt, isSending] = useWrite(
    () =>
      callFunction('orange-data-receipt', {
        amount: 100,
        email: organization_email,
        tax_system,
        test_mode,
        items: [{ name: 'Тестовый товар', price: 100, quantity: 1, vat: 'vat20' }],
      }),
    {
      done: ['Тестовый чек отправлен', 'Чек успешно отправлен в Orange Data'],
      failed: 'Ошибка отправки чека',
    },
  )
  // `isDone` is judged by truthiness, so strings will do: an empty `inn` makes `inn &&
  // organization_name` empty and the badge grey. For the mode the test is inverted, so live mode
  // gets the "done" colour.
  const status = (isDone: unknown, yes: string, no: string) => (
    <Badge color={isDone ? 'live' : 'gray'} tt="none">
      {isDone ? yes : no}
    </Badge>
  )
  return (
    <>
      <Card
        title="Тестирование подключения"
        caption="Проверьте корректность настроек API и подключение к Orange Data"
      >
        <Group gap="sm">
          <Button loading={isTesting} onClick={test}>
            Тест подключения
          </Button>
          <Button variant="default" loading={isSending} onClick={sendReceipt}>
            Тестовый чек
          </Button>
        </Group>
        {result && (
          <Alert color={result.success ? 'live' : 'danger'} title={result.success ? 'Успешно:' : 'Ошибка:'}>
            {result.message}
            {result.response !== undefined && (
              <details>
                <summary>Детали ответа</summary>
                <Code block>{JSON.stringify(result.response, null, 2)}</Code>
              </details>
            )}
          </Alert>
        )}
      </Card>
      <Card title="Статус интеграции">
        <Facts
          items={[
            ['API ключи', status(hasKeys(stored, values), 'Настроены', 'Не настроены')],
            ['Данные организации', status(inn && values.organization_name, 'Заполнены', 'Требуется')],
            ['Автофискализация', status(values.auto_fiscalization, 'Включена', 'Выключена')],
            ['Режим работы', status(!test_mode, 'Боевой', 'Тестовый')],
          ]}
        />
        <Text c="warning">
          <strong>Важно:</strong> Перед переключением в боевой режим убедитесь, что все настройки корректны и
          тестирование прошло успешно.
        </Text>
      </Card>
    </>
  )
}
