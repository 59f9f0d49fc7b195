import { Badge, Button, Group, Select, Stack, Switch, Textarea, TextInput } from '@mantine/core'
import { CircleAlert, CircleCheck, CirclePause, Pencil, Play, Plus, Trash2, Workflow } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { Demonstration, showDone } from './Demonstration.tsx'

interface AutomationWorkflow {
  id: string
  name: string
  description: string
  trigger: string
  actions: readonly string[]
  isActive: boolean
  status: 'active' | 'paused' | 'error'
  lastRun?: number
  executionCount: number
}

const HOUR_MS = 3_600_000
const RUN_MS = 2000

const sampleWorkflows = (): AutomationWorkflow[] => [
  {
    id: '1',
    name: 'Еженедельный отчет по турнирам',
    description: 'Автоматическая отправка статистики турниров каждый понедельник',
    trigger: 'schedule',
    actions: ['email'],
    isActive: true,
    status: 'active',
    lastRun: Date.now() - 7 * 24 * HOUR_MS,
    executionCount: 15,
  },
  {
    id: '2',
    name: 'Резервное копирование данных',
    description: 'Ежедневное создание бэкапов базы данных',
    trigger: 'schedule',
    actions: ['database'],
    isActive: true,
    status: 'active',
    lastRun: Date.now() - 6 * HOUR_MS,
    executionCount: 42,
  },
  {
    id: '3',
    name: 'Уведомления о новых игроках',
    description: 'Отправка приветственного письма новым пользователям',
    trigger: 'event',
    actions: ['email', 'notification'],
    isActive: false,
    status: 'paused',
    lastRun: Date.now() - 2 * HOUR_MS,
    executionCount: 28,
  },
]

const MARKS = {
  active: <CircleCheck size={20} color="var(--live)" aria-hidden />,
  paused: <CirclePause size={20} color="var(--warning)" aria-hidden />,
  error: <CircleAlert size={20} color="var(--danger)" aria-hidden />,
}

/** How things would happen by themselves: no trigger fires here. */
export default function AdminWorkflowsTab() {
  const [workflows, setWorkflows] = useState(sampleWorkflows)
  const editor = useDialog<AutomationWorkflow>()
  const timers = useRef<ReturnType<typeof setTimeout>[]>([])
  useEffect(() => () => timers.current.forEach(clearTimeout), [])
  const change = (id: string, next: (workflow: AutomationWorkflow) => Partial<AutomationWorkflow>) =>
    setWorkflows((before) => before.map((one) => (one.id === id ? { ...one, ...next(one) } : one)))
  const toggle = ({ id }: AutomationWorkflow) => {
    change(id, ({ isActive }) => ({ isActive: !isActive, status: isActive ? 'paused' : 'active' }))
    showDone('Успешно', 'Статус воркфлоу изменен')
  }
  const run = ({ id }: AutomationWorkflow) => {
    toast.info('Запущено', 'Воркфлоу выполняется...')
    timers.current.push(
      setTimeout(() => {
        change(id, ({ executionCount }) => ({ lastRun: Date.now(), executionCount: executionCount + 1 }))
        showDone('Выполнено', 'Воркфлоу успешно выполнен')
      }, RUN_MS),
    )
  }
  const remove = async ({ id, name }: AutomationWorkflow) => {
    if (!(await confirm({ title: 'Удалить воркфлоу?', text: name, action: 'Удалить', danger: true }))) return
    setWorkflows((before) => before.filter((one) => one.id !== id))
    showDone('Удалено', 'Воркфлоу удален')
  }
  const save = (saved: AutomationWorkflow) => {
    setWorkflows((before) =>
      editor.subject ? before.map((one) => (one.id === saved.id ? saved : one)) : [...before, saved],
    )
    showDone('Успешно', editor.subject ? 'Воркфлоу обновлен' : 'Воркфлоу создан')
    editor.close()
  }
  const count = (status: AutomationWorkflow['status']) =>
    workflows.filter((workflow) => workflow.status === status).length
  const add = (
    <Button leftSection={<Plus size={18} />} onClick={() => editor.open()}>
      Создать воркфлоу
    </Button>
  )
  return (
    <Demonstration
      title="Автоматизация"
      caption="Настройка автоматических процессов и уведомлений"
      actions={add}
    >
      <Figures
        items={[
          ['Активные', count('active')],
          ['Приостановлены', count('paused')],
          ['Ошибки', count('error')],
          ['Выполнений', workflows.reduce((sum, { executionCount }) => sum + executionCount, 0)],
        ]}
      />
      {workflows.map((workflow) => (
        <Card
          key={workflow.id}
          leading={MARKS[workflow.status]}
          title={workflow.name}
          caption={workflow.description}
          actions={
            <RowActions
              of={workflow.name}
              actions={[
                { label: 'Изменить', icon: Pencil, run: () => editor.open(workflow) },
                { label: 'Удалить', icon: Trash2, run: () => remove(workflow) },
              ]}
            />
          }
        >
          <Group gap="md">
            <Switch
              label={workflow.isActive ? 'Активен' : 'Отключен'}
              checked={workflow.isActive}
              onChange={() => toggle(workflow)}
            />
            <Button
              variant="default"
              leftSection={<Play size={18} aria-hidden />}
              disabled={!workflow.isActive}
              onClick={() => run(workflow)}
            >
              Запустить
            </Button>
          </Group>
          <p>
            {[
              `Триггер: ${workflow.trigger}`,
              `Действий: ${workflow.actions.length}`,
              `Выполнений: ${workflow.executionCount}`,
              workflow.lastRun && `Последний запуск: ${formatDateTime(workflow.lastRun)}`,
            ]
              .filter(Boolean)
              .join(' · ')}
          </p>
          <Group gap="xs">
            {workflow.actions.map((action) => (
              <Badge key={action} tt="none">
                {action}
              </Badge>
            ))}
          </Group>
        </Card>
      ))}
      {!workflows.length && (
        <EmptyState
          icon={Workflow}
          title="Нет воркфлоу"
          text="Создайте первый автоматический процесс для упрощения управления сайтом"
        >
          {add}
        </EmptyState>
      )}
      <EditorDialog
        opened={editor.isOpen}
        onClose={editor.close}
        title={editor.subject ? 'Редактировать воркфлоу' : 'Создать воркфлоу'}
        text="Настройте автоматический процесс с триггерами и действиями"
      >
        <WorkflowForm workflow={editor.subject} onSave={save} onCancel={editor.close} />
      </EditorDialog>
    </Demonstration>
  )
}

const TRIGGERS = [
  { value: 'schedule', label: 'Расписание' },
  { value: 'event', label: 'Событие' },
  { value: 'webhook', label: 'Webhook' },
]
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
  workflow?: AutomationWorkflow
  onSave: (workflow: AutomationWorkflow) => void
  onCancel: () => void
}

function WorkflowForm({ workflow, onSave, onCancel }: WorkflowFormProps) {
  const [name, setName] = useState(workflow?.name ?? '')
  const [description, setDescription] = useState(workflow?.description ?? '')
  const [trigger, setTrigger] = useState(workflow?.trigger ?? 'schedule')
  const [action, setAction] = useState(workflow?.actions[0] ?? 'email')
  const save = () =>
    onSave({
      id: workflow?.id ?? String(Date.now()),
      name,
      description,
      trigger,
      actions: [action, ...(workflow?.actions.slice(1) ?? [])],
      isActive: workflow?.isActive ?? true,
      status: workflow?.status ?? 'active',
      lastRun: workflow?.lastRun,
      executionCount: workflow?.executionCount ?? 0,
    })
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
