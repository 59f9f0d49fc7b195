/*
 * Gives three tools: creating test players, trying the calculation on the latest finished
 * tournament, and clearing the test players. Each goes through a write hook that reports success
 * or failure. Creating and clearing also reload the system statistics, so the counts on the status
 * card above follow; the trial calculation only previews and reloads nothing.
 */
import { Button, SimpleGrid, Stack, TextInput } from '@mantine/core'
import { FlaskConical, Trash2, UserPlus } from 'lucide-react'
import type { ReactNode } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { findLatestFinished, previewResults } from '../../actions.ts'

/**
 * Must equal the query key in RatingSystemStatus, or its counts would stay as they were after a
 * player is created or the test players are cleared.
 */
const reloads = [['system statistics']]

/** For trying the ratings without touching anybody's. */
export function RatingTests() {
  const dialog = useDialog('player')
  const [testRatingCalculation, isTesting] = useWrite(
    async () => {
      // With no finished tournament there is nothing to try the calculation on, so the write is
      // refused with a text that says what is needed.
      const latest = await findLatestFinished()
      if (!latest)
        throw new Refused(
          'Нет данных для тестирования. Создайте завершенный турнир для тестирования расчета рейтингов',
        )
      // The preview's figures are dropped: the test passes when this call comes back without an
      // error.
      await previewResults(latest.id)
      return latest.name
    },
    {
      done: () => ['Тест расчета рейтингов', 'Функция расчета рейтингов готова к использованию'],
      failed: 'Ошибка тестирования',
    },
  )
  const [clearTestPlayers, isClearing] = useWrite(
    async () => {
      // The question is asked inside the write, so the button shows as loading while the dialog is
      // open as well as during the deletion.
      const isWanted = await confirm({
        title: 'Очистить тестовые данные',
        text: 'Удалятся все тестовые игроки с их результатами. Настоящих игроков это не затронет.',
        action: 'Очистить',
        danger: true,
      })
      // Declining returns false, and nothing is deleted. The count is wrapped in an object so that
      // clearing 0 players is still truthy and gets its message, which a bare 0 would not.
      return isWanted && { count: await unwrap(backendClient.rpc('clear_test_players')) }
    },
    {
      // Returning undefined for a declined question keeps a success message from appearing when
      // nothing was done.
      done: (cleared) =>
        cleared
          ? ['Тестовые данные очищены', `Все тестовые игроки удалены из системы: ${cleared.count}`]
          : undefined,
      failed: 'Ошибка очистки',
      reloads,
    },
  )
  return (
    <Card title="Тестирование системы" caption="Инструменты для проверки и тестирования рейтинговой системы">
      <SimpleGrid minColWidth="14rem" autoFlow="auto-fit" verticalSpacing="lg">
        <Tool title="Создание тестовых данных">
          <Button
            px="md"
            variant="default"
            leftSection={<UserPlus size={18} />}
            onClick={() => dialog.open()}
          >
            Добавить тестового игрока
          </Button>
        </Tool>
        <Tool title="Тестирование функций">
          <Button
            variant="default"
            leftSection={<FlaskConical size={18} />}
            loading={isTesting}
            onClick={testRatingCalculation}
          >
            Тест расчета рейтингов
          </Button>
        </Tool>
        <Tool title="Очистка данных">
          <Button
            variant="light"
            color="danger"
            leftSection={<Trash2 size={18} />}
            loading={isClearing}
            onClick={clearTestPlayers}
          >
            Очистить тестовые данные
          </Button>
        </Tool>
      </SimpleGrid>
      <EditorDialog
        opened={dialog.isOpen}
        onClose={dialog.close}
        size="md"
        title="Создать тестового игрока"
        text="Добавить игрока для тестирования рейтинговой системы"
      >
        <TestPlayerForm onClose={dialog.close} />
      </EditorDialog>
    </Card>
  )
}

const Tool = ({ title, children }: { title: string; children: ReactNode }) => (
  <Stack gap="sm">
    <SectionHeading level={4} title={title} />
    {children}
  </Stack>
)

/** Stays open, for one player after another. */
function TestPlayerForm({ onClose }: { onClose: () => void }) {
  // Both the starting and the following values have an empty name, so after one player is created
  // the field is ready for the next. Closing is left to the cancel action, which is why onClose
  // isn't called on success.
  const form = useSubmitForm({
    stored: { name: '' },
    afterwards: { name: '' },
    isFleeting: true,
    // The first argument isn't needed: a test player is made from the name alone.
    submit: (_, { name }) => unwrap(backendClient.rpc('create_test_player', { p_name: name })),
    done: 'Тестовый игрок создан',
    failed: 'Ошибка создания',
    reloads,
  })
  // Trimming happens only for this test, so a name of nothing but spaces counts as empty and
  // blocks the form.
  return (
    <SubmitForm form={form} action="Создать игрока" onCancel={onClose} isBlocked={!form.values.name.trim()}>
      <TextInput
        label="Имя игрока"
        placeholder="Введите имя тестового игрока..."
        data-autofocus
        {...form.field('name')}
      />
    </SubmitForm>
  )
}
