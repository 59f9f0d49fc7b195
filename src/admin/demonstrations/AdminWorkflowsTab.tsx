/*
 * Shows a list of automation workflows as cards and lets the user switch, run, edit, create and
 * delete them. The whole list lives in the component's state, so each action is a state update
 * followed by a toast, and nothing outlasts the component. Toggling and running go through one
 * patching helper, while deleting and saving rewrite the list directly. One dialog serves both
 * creating and editing, told apart by whether it was opened with a workflow. A run is a timer that
 * ends in a patch, and pending timers are cleared on unmount.
 */
import { Badge, Button, Group, Switch } from '@mantine/core'
import { CircleAlert, CircleCheck, CirclePause, Pencil, Play, Plus, Trash2, Workflow } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { Demonstration, showDone } from './Demonstration.tsx'
import { WorkflowForm } from './WorkflowForm.tsx'
import { type AutomationWorkflow, sampleWorkflows } from './workflow-samples.ts'

/**
 * Milliseconds between pressing the run button and the counter going up.
 */
const RUN_MS = 2000

/**
 * Looked up by the workflow's status on its card, so a new status needs an entry here too.
 */
const MARKS = {
  active: <CircleCheck size={20} color="var(--live)" aria-hidden />,
  paused: <CirclePause size={20} color="var(--warning)" aria-hidden />,
  error: <CircleAlert size={20} color="var(--danger)" aria-hidden />,
}

/** How things would happen by themselves: no trigger fires here. */
export default function AdminWorkflowsTab() {
  const [workflows, setWorkflows] = useState(sampleWorkflows)
  // Opened with a workflow it edits that one; opened with nothing, subject is empty and the same
  // form creates.
  const editor = useDialog<AutomationWorkflow>('workflow')
  // Kept in a ref because adding a timer need not redraw anything. Ids of finished timers stay in
  // the array, which does no harm: clearing a timer that has fired does nothing.
  const timers = useRef<ReturnType<typeof setTimeout>[]>([])
  // The effect itself does nothing and returns the cleanup. Without it, leaving the tab within two
  // seconds of a run would still bring up the completion toast on another screen.
  useEffect(() => () => timers.current.forEach(clearTimeout), [])
  // Merges a partial patch into the workflow with this id. The patch is computed from the workflow
  // as it stands when the update is applied, not as it was drawn, so late or repeated calls build
  // on each other. An id that is no longer in the list changes nothing.
  const change = (id: string, next: (workflow: AutomationWorkflow) => Partial<AutomationWorkflow>) =>
    setWorkflows((before) => before.map((one) => (one.id === id ? { ...one, ...next(one) } : one)))
  const toggle = ({ id }: AutomationWorkflow) => {
    // Both fields come from the old isActive, so they move together: true becomes false with
    // 'paused', false becomes true with 'active'. An 'error' status is replaced either way.
    change(id, ({ isActive }) => ({ isActive: !isActive, status: isActive ? 'paused' : 'active' }))
    showDone('Успешно', 'Статус воркфлоу изменен')
  }
  const run = ({ id }: AutomationWorkflow) => {
    toast.info('Запущено', 'Воркфлоу выполняется...')
    // Each press adds its own timer, so several runs can overlap.
    timers.current.push(
      setTimeout(() => {
        // Reads the count when the timer fires. Two presses in quick succession on a count of 5
        // give 6 and then 7, where a count taken at the press would give 6 twice.
        change(id, ({ executionCount }) => ({ lastRun: backendNow(), executionCount: executionCount + 1 }))
        showDone('Выполнено', 'Воркфлоу успешно выполнен')
      }, RUN_MS),
    )
  }
  const remove = async ({ id, name }: AutomationWorkflow) => {
    if (!(await confirm({ title: 'Удалить воркфлоу?', text: name, action: 'Удалить', danger: true }))) return
    // Filters the list as it is after the answer, since a run may have finished while the question
    // was open.
    setWorkflows((before) => before.filter((one) => one.id !== id))
    showDone('Удалено', 'Воркфлоу удален')
  }
  // Takes the complete workflow from the form. With a subject it replaces the entry of the same id
  // in its place, so the form has to keep the id; without one it appends to the end.
  const save = (saved: AutomationWorkflow) => {
    setWorkflows((before) =>
      editor.subject ? before.map((one) => (one.id === saved.id ? saved : one)) : [...before, saved],
    )
    showDone('Успешно', editor.subject ? 'Воркфлоу обновлен' : 'Воркфлоу создан')
    editor.close()
  }
  // Counts by status rather than by isActive, so a workflow in error has a figure of its own.
  const count = (status: AutomationWorkflow['status']) =>
    workflows.filter((workflow) => workflow.status === status).length
  // One element used in two places: beside the title, and inside the empty state once the last
  // workflow is gone.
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
