/*
 * Lists the stored integrations in tabs by type and lets administrators add, edit, remove and mark
 * them as checked. One query loads all records, and each tab filters its own from that list. A
 * single editing state is shared by the add buttons, the templates and the record lists, while
 * `shownType` remembers the open tab and supplies the type for a new record. Writes reload the
 * list through `INTEGRATIONS_KEY`, so what is shown follows the stored rows.
 */
import { Badge, Button, Code, Group, Stack, Text } from '@mantine/core'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useNow } from '@/core/device/use-now.ts'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { type IntegrationDefaults, IntegrationForm } from './IntegrationForm.tsx'
import {
  type CmsIntegration,
  changeIntegration,
  deleteIntegration,
  describeStatus,
  INTEGRATION_TEMPLATES,
  INTEGRATION_TYPES,
  INTEGRATIONS_KEY,
  useIntegrations,
} from './integrations.ts'

/** What administrators note down about outside services. Nothing here asks them. */
export default function IntegrationsManager() {
  const query = useIntegrations()
  // Undefined until a tab is chosen or a record is saved, so code that needs a type must bring its
  // own fallback.
  const [shownType, setShownType] = useState<string>()
  // Its defaults are what a new record begins with: only a type from the add buttons, or a whole
  // template from the quick buttons.
  const editing = useRecordEditing<IntegrationDefaults>()
  const [remove] = useWrite(({ id }: CmsIntegration) => deleteIntegration(id), {
    reloads: [INTEGRATIONS_KEY],
    done: ['Успешно', 'Интеграция удалена'],
    failed: 'Не удалось удалить',
  })
  /** What was saved is seen, whichever type was open before. */
  const close = (savedType = shownType) => {
    // Cancelling passes no argument, so the parameter's default puts back the tab already open.
    // Saving a record as "payment" while "bot" is open moves to "payment", where the record now
    // stands.
    setShownType(savedType)
    editing.close()
  }
  // Looks the type up in the list instead of using the string directly, which both narrows it to a
  // known type and covers the start: with nothing chosen, a new record is a "bot".
  const { value: type = 'bot' } = INTEGRATION_TYPES.find(({ value }) => value === shownType) ?? {}
  // Used twice: in the heading with the quieter look, and inside an empty tab with the button's
  // own default look.
  const addButton = (variant?: 'default') => (
    <Button variant={variant} leftSection={<Plus size={18} />} onClick={() => editing.add({ type })}>
      Добавить интеграцию
    </Button>
  )
  // The new form is keyed by the template's name, so picking another template while it is open
  // mounts a fresh form instead of keeping the values of the first. `isEmpty` answers false
  // because the tabs must stand even without records: each shows its own empty state with an add
  // button.
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="API Интеграции" caption="Подключение внешних сервисов и автоматизация">
        {addButton('default')}
      </SectionHeading>
      <Text c="dimmed">
        Сейчас сайт только хранит эти записи и сам к службам не обращается, даже если интеграция активна. Бот
        подключается в разделе «Telegram Bot», чеки включаются в разделе «Orange Data».
      </Text>
      <Card title="Быстрое подключение">
        <Group gap="sm">
          {INTEGRATION_TEMPLATES.map(({ button, icon: Icon, ...template }) => (
            <Button
              key={button}
              variant="default"
              leftSection={<Icon size={18} aria-hidden />}
              onClick={() => editing.add(template)}
            >
              {button}
            </Button>
          ))}
        </Group>
      </Card>
      {editing.isNew && (
        <Card title="Новая интеграция">
          <IntegrationForm key={editing.defaults?.name} defaults={editing.defaults} onClose={close} />
        </Card>
      )}
      <QueryState
        query={query}
        failed="Не удалось загрузить интеграции"
        waiting={<WaitingRows count={3} />}
        isEmpty={() => false}
      >
        {(integrations) => (
          <PanelTabs
            label="Виды интеграций"
            value={shownType}
            onChange={setShownType}
            tabs={INTEGRATION_TYPES.map(({ value, label, icon }) => {
              // Records whose type isn't in `INTEGRATION_TYPES` match no tab and so aren't listed,
              // although the query loads them. The "fiscal" record is such a one.
              const records = integrations.filter(({ integration_type }) => integration_type === value)
              return {
                id: value,
                label,
                icon,
                content: records.length ? (
                  <RecordList
                    records={records}
                    editing={editing}
                    nameOf={({ integration_name }) => integration_name}
                    captionOf={(integration) => <Status integration={integration} />}
                    form={(integration) => <IntegrationForm integration={integration} onClose={close} />}
                    onRemove={remove}
                    removeQuestion="Удалить интеграцию?"
                  >
                    {(integration) => <IntegrationDetails integration={integration} />}
                  </RecordList>
                ) : (
                  <EmptyState icon={icon} title={`Нет интеграций типа «${label}»`}>
                    {addButton()}
                  </EmptyState>
                ),
              }
            })}
          />
        )}
      </QueryState>
    </Stack>
  )
}

/**
 * A component of its own because `useNow` is a hook: it can't be called from the `captionOf`
 * callback, which runs per record.
 */
function Status({ integration }: { integration: CmsIntegration }) {
  // The time is passed in from the hook, so the badge can grow older without the record changing.
  const { color, text } = describeStatus(integration, useNow())
  return (
    <Badge color={color} tt="none">
      {text}
    </Badge>
  )
}

/**
 * Each record has its own instance, so the loading state of its check button doesn't touch the
 * others.
 */
function IntegrationDetails({ integration }: { integration: CmsIntegration }) {
  const { id, integration_name: name, is_active, last_sync, config, api_keys } = integration
  // Writes only `last_sync`, as an ISO string that `describeStatus` later parses. The time comes
  // from `backendNow`, not from `Date.now()`. The button is disabled for an inactive record, whose
  // status wouldn't show the check anyway.
  const [check, isChecking] = useWrite(
    () => changeIntegration(id, { last_sync: new Date(backendNow()).toISOString() }),
    {
      reloads: [INTEGRATIONS_KEY],
      // This only notes the time: the service itself isn't asked.
      done: ['Проверка отмечена', `Интеграция «${name}» отмечена как проверенная`],
      failed: 'Не удалось отметить проверку',
    },
  )
  // Only the names are read, and the mask is a fixed text, so it tells nothing about a value or
  // its length. `Object.keys` throws on null, so both `api_keys` and `config` must hold objects,
  // if only empty ones; an empty one hides its block.
  const keys = Object.keys(api_keys as object)
  return (
    <Stack gap="sm">
      {Object.keys(config as object).length > 0 && (
        <div>
          <Text fw={600}>Конфигурация</Text>
          <Code block>{JSON.stringify(config, null, 2)}</Code>
        </div>
      )}
      {keys.length > 0 && (
        <div>
          <Text fw={600}>API ключи</Text>
          <Code block>{keys.map((key) => `${key}: ***hidden***`).join('\n')}</Code>
        </div>
      )}
      <Group gap="md">
        <Button variant="default" disabled={!is_active} loading={isChecking} onClick={check}>
          Отметить проверенной
        </Button>
        {last_sync && <Text c="dimmed">Последняя проверка: {formatDateTime(last_sync)}</Text>}
      </Group>
    </Stack>
  )
}
