/*
 * Creates or edits one workflow in a form of three tabs. Each field starts from the given workflow
 * or, without one, from a default. Saving puts the fields together with the parts that the form
 * does not show and passes a whole workflow to `onSave`. Storing it and closing the form are left
 * to the owner, as is whatever follows `onCancel`.
 */
import { Button, Group, Select, Stack, Textarea, TextInput } from '@mantine/core'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import type { AutomationWorkflow } from './workflow-samples.ts'

/**
 * `schedule` is the default of a new workflow and is also compared by name below to show the
 * schedule field, so a change of that value has to be made in all three places.
 */
const TRIGGERS = [
  { value: 'schedule', label: 'Расписание' },
  { value: 'event', label: 'Событие' },
  { value: 'webhook', label: 'Webhook' },
]
/**
 * `email` is tied in the same way: it is the default action and the one that brings up the
 * recipients and the letter template.
 */
const ACTIONS = [
  { value: 'email', label: 'Email уведомление' },
  { value: 'database', label: 'Операция с БД' },
  { value: 'api', label: 'API запрос' },
  { value: 'notification', label: 'Push уведомление' },
]
const TEMPLATES = [
  { value: 'tournament_report', label: 'Отчет по турнирам' },
  { value: 'welcome_player', label: 'Приветствие игрока' },
  { value: 'backup_report', label: 'Отчет о резервном копировании' },
]

interface WorkflowFormProps {
  /**
   * Its presence makes the difference between editing and creating: it decides the id, the
   * counters and the wording of the save button.
   */
  workflow?: AutomationWorkflow
  /**
   * Gets a complete workflow and not just the changed fields. When editing, the id is the old one,
   * by which the owner can find what to replace.
   */
  onSave: (workflow: AutomationWorkflow) => void
  onCancel: () => void
}

export function WorkflowForm({ workflow, onSave, onCancel }: WorkflowFormProps) {
  const [name, setName] = useLasting('workflow name', workflow?.name ?? '')
  const [description, setDescription] = useLasting('workflow text', workflow?.description ?? '')
  const [trigger, setTrigger] = useLasting('workflow trigger', workflow?.trigger ?? 'schedule')
  // The form edits the first action only. A workflow whose list is empty starts with `email`, like
  // a new one.
  const [action, setAction] = useLasting('workflow action', workflow?.actions[0] ?? 'email')
  // Actions after the first are carried over: with `email` and `notification` given and `api`
  // chosen, the result is `api` and `notification`. State and run figures of an existing workflow
  // pass through unchanged. A new one takes the backend's time as its id, counts as active, and
  // has no last run and 0 executions.
  const save = () =>
    onSave({
      id: workflow?.id ?? String(backendNow()),
      name,
      description,
      trigger,
      actions: [action, ...(workflow?.actions.slice(1) ?? [])],
      isActive: workflow?.isActive ?? true,
      status: workflow?.status ?? 'active',
      lastRun: workflow?.lastRun,
      executionCount: workflow?.executionCount ?? 0,
    })
  // The save button stays off while the name is empty or only blanks, which is why `save` checks
  // nothing itself. Both main selects may report null by their type, so their handlers fall back
  // to the present choice and the state remains a string.
  return (
    <Stack px="lg" pb="lg">
      <PanelTabs
        label="Настройки воркфлоу"
        tabs={[
          {
            id: 'general',
            label: 'Общие',
            keepsInput: true,
            content: (
              <Stack>
                <TextInput
                  label="Название"
                  placeholder="Название воркфлоу"
                  value={name}
                  onChange={(event) => setName(event.currentTarget.value)}
                />
                <Textarea
                  label="Описание"
                  placeholder="Описание воркфлоу"
                  rows={3}
                  value={description}
                  onChange={(event) => setDescription(event.currentTarget.value)}
                />
              </Stack>
            ),
          },
          {
            id: 'trigger',
            label: 'Триггер',
            keepsInput: true,
            content: (
              <Stack>
                <Select
                  label="Тип триггера"
                  data={TRIGGERS}
                  value={trigger}
                  allowDeselect={false}
                  onChange={(value) => setTrigger(value ?? trigger)}
                />
                {trigger === 'schedule' && (
                  <TextInput
                    label="Расписание (Cron)"
                    placeholder="0 9 * * 1 (каждый понедельник в 9:00)"
                    description="Используйте формат cron для настройки расписания"
                  />
                )}
              </Stack>
            ),
          },
          {
            id: 'actions',
            label: 'Действия',
            keepsInput: true,
            content: (
              <Stack>
                <Select
                  label="Тип действия"
                  data={ACTIONS}
                  value={action}
                  allowDeselect={false}
                  onChange={(value) => setAction(value ?? action)}
                />
                {action === 'email' && (
                  <>
                    <TextInput label="Получатели" placeholder="one@example.com, two@example.com" />
                    <Select label="Шаблон письма" placeholder="Выберите шаблон" data={TEMPLATES} />
                  </>
                )}
              </Stack>
            ),
          },
        ]}
      />
      <Group justify="end">
        <Button variant="default" onClick={onCancel}>
          Отмена
        </Button>
        <Button disabled={!name.trim()} onClick={save}>
          {workflow ? 'Обновить' : 'Создать'}
        </Button>
      </Group>
    </Stack>
  )
}
