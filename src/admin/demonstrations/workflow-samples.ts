/*
 * Gives the shape of a workflow and three invented ones to fill the screen with. They are built
 * anew at each call, so their last runs lie a week, six hours and two hours before the backend's
 * present time.
 */
import { backendNow } from '@/core/backend/backend-time.ts'

/** Something that would happen by itself. */
export interface AutomationWorkflow {
  id: string
  name: string
  description: string
  trigger: string
  /**
   * Order matters: the form edits the first and carries the rest along.
   */
  actions: readonly string[]
  /**
   * Kept apart from `status`, and the type does not tie the two together; whoever switches one has
   * to set the other as well.
   */
  isActive: boolean
  status: 'active' | 'paused' | 'error'
  /**
   * In milliseconds; absent for a workflow that has not run yet, such as one just created in the
   * form.
   */
  lastRun?: number
  executionCount: number
}

const HOUR_MS = 3_600_000

export const sampleWorkflows = (): AutomationWorkflow[] => [
  {
    id: '1',
    name: 'Еженедельный отчет по турнирам',
    description: 'Автоматическая отправка статистики турниров каждый понедельник',
    trigger: 'schedule',
    actions: ['email'],
    isActive: true,
    status: 'active',
    lastRun: backendNow() - 7 * 24 * HOUR_MS,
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
    lastRun: backendNow() - 6 * HOUR_MS,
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
    lastRun: backendNow() - 2 * HOUR_MS,
    executionCount: 28,
  },
]
