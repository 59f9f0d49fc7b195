import { Badge, Button, Group, Select, SimpleGrid, Stack, Switch, Textarea, TextInput } from '@mantine/core'
import { useEffect, useRef, useState } from 'react'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { formatDateTime, formatDayOfYear } from '@/ui/text/format.ts'
import {
  AUTOMATION_RULES,
  CATEGORIES,
  type ContentSample,
  STATUSES,
  sampleContent,
  withNewVersion,
  withRestored,
} from './content-samples.ts'
import { Demonstration, showDone } from './Demonstration.tsx'

const Status = ({ status }: Pick<ContentSample, 'status'>) => (
  <Badge color={STATUSES[status].color} tt="none">
    {STATUSES[status].label}
  </Badge>
)

const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/** How content with stages, versions and a plan would be looked after. */
export default function AdminAdvancedContentTab() {
  const [items, setItems] = useState(() => sampleContent(Date.now()))
  const [rules, setRules] = useState(() => new Set(AUTOMATION_RULES))
  const [openId, setOpenId] = useState<string>()
  const [sought, setSought] = useState('')
  const [status, setStatus] = useState('all')
  const [category, setCategory] = useState('all')
  const open = items.find(({ id }) => id === openId)
  const listed = items.filter(
    (item) =>
      isFound(sought, item.title, item.content) &&
      (status === 'all' || item.status === status) &&
      (category === 'all' || item.category === category),
  )
  const change = (next: ContentSample) => setItems(items.map((item) => (item.id === next.id ? next : item)))
  const add = (content: Partial<ContentSample>) => {
    const now = Date.now()
    const made: ContentSample = {
      title: 'Новый контент',
      content: '',
      category: 'pages',
      tags: [],
      versions: [],
      ...content,
      id: String(now),
      status: 'draft',
      updatedAt: now,
      current: 1,
    }
    setItems([...items, made])
    setOpenId(made.id)
    showDone('Успешно', 'Контент создан')
  }
  const toggleRule = (rule: string) => {
    const next = new Set(rules)
    if (!next.delete(rule)) next.add(rule)
    setRules(next)
  }
  return (
    <Demonstration
      title="Расширенное управление контентом"
      caption="Версионность, планировщик публикаций и workflow"
      actions={<Button onClick={() => add({})}>Создать контент</Button>}
    >
      <FieldRow least="12rem">
        <SearchField label="Поиск" placeholder="Поиск по контенту..." value={sought} onChange={setSought} />
        <Select
          aria-label="Статус"
          data={[
            { value: 'all', label: 'Все статусы' },
            ...Object.entries(STATUSES).map(([value, { label }]) => ({ value, label })),
          ]}
          value={status}
          allowDeselect={false}
          onChange={(value) => setStatus(value ?? 'all')}
        />
        <Select
          aria-label="Категория"
          data={[
            { value: 'all', label: 'Все категории' },
            ...CATEGORIES.map((value) => ({ value, label: capital(value) })),
          ]}
          value={category}
          allowDeselect={false}
          onChange={(value) => setCategory(value ?? 'all')}
        />
      </FieldRow>
      <SimpleGrid cols={{ base: 1, md: open ? 2 : 1 }}>
        <Card title={`Контент (${listed.length})`}>
          <RowList rows={listed}>
            {(item) => (
              <Row
                key={item.id}
                title={item.title}
                caption={
                  <>
                    {item.content.slice(0, 100)}
                    <br />v{item.current} • {item.category} • {formatDayOfYear(item.updatedAt)}
                  </>
                }
                figure={<Status status={item.status} />}
                isSelected={item.id === openId}
                onClick={() => setOpenId(item.id)}
              />
            )}
          </RowList>
        </Card>
        {open && <Details key={open.id} item={open} onChange={change} onCopy={add} />}
      </SimpleGrid>
      <Card title="Правила автоматизации">
        <RowList rows={AUTOMATION_RULES}>
          {(rule) => (
            <Row
              key={rule}
              title={rule}
              caption="Автоматическое выполнение действий при соблюдении условий"
              actions={
                <Switch aria-label={rule} checked={rules.has(rule)} onChange={() => toggleRule(rule)} />
              }
            />
          )}
        </RowList>
      </Card>
    </Demonstration>
  )
}

interface DetailsProps {
  item: ContentSample
  onChange: (item: ContentSample) => void
  onCopy: (item: ContentSample) => void
}

function Details({ item, onChange, onCopy }: DetailsProps) {
  const [planned, setPlanned] = useState('')
  const place = useRef<HTMLDivElement>(null)
  // On a phone it opens below the list.
  useEffect(() => {
    place.current?.scrollIntoView({ block: 'nearest' })
  }, [])
  const keepVersion = () => {
    const next = withNewVersion(item, 'Новые изменения', Date.now())
    onChange(next)
    showDone('Версия создана', `Создана версия ${next.current}`)
  }
  const restore = (version: number) => {
    onChange(withRestored(item, version, Date.now()))
    showDone('Версия восстановлена', `Восстановлена версия ${version}`)
  }
  const plan = () => {
    onChange({ ...item, status: 'scheduled', scheduledAt: Date.parse(planned) })
    showDone('Запланировано', formatDateTime(Date.parse(planned)))
  }
  return (
    <div ref={place}>
      <Card title={item.title}>
        <PanelTabs
          label="О контенте"
          tabs={[
            {
              id: 'content',
              label: 'Контент',
              content: (
                <Stack>
                  <TextInput
                    label="Заголовок"
                    value={item.title}
                    onChange={(event) => onChange({ ...item, title: event.currentTarget.value })}
                  />
                  <Textarea
                    label="Контент"
                    rows={4}
                    value={item.content}
                    onChange={(event) => onChange({ ...item, content: event.currentTarget.value })}
                  />
                  <Group gap="sm">
                    <Button variant="default" onClick={() => onCopy(item)}>
                      Дублировать
                    </Button>
                    <Button onClick={keepVersion}>Создать версию</Button>
                  </Group>
                </Stack>
              ),
            },
            {
              id: 'versions',
              label: 'Версии',
              content: (
                <>
                  <p>Текущая версия: {item.current}</p>
                  <RowList rows={item.versions}>
                    {({ version, summary, at }) => (
                      <Row
                        key={version}
                        title={`Версия ${version}`}
                        caption={`${summary} • ${formatDayOfYear(at)}`}
                        actions={
                          version === item.current ? (
                            <Badge>Текущая</Badge>
                          ) : (
                            <Button variant="default" size="compact-md" onClick={() => restore(version)}>
                              Восстановить
                            </Button>
                          )
                        }
                      />
                    )}
                  </RowList>
                </>
              ),
            },
            {
              id: 'plan',
              label: 'Планировщик',
              content: (
                <Stack>
                  <Group gap="sm">
                    Статус публикации <Status status={item.status} />
                  </Group>
                  {item.status === 'scheduled' && item.scheduledAt && (
                    <p>Запланировано на {formatDateTime(item.scheduledAt)}</p>
                  )}
                  <TextInput
                    type="datetime-local"
                    label="Запланировать публикацию"
                    value={planned}
                    onChange={(event) => setPlanned(event.currentTarget.value)}
                  />
                  <Button disabled={!planned} onClick={plan}>
                    Запланировать
                  </Button>
                </Stack>
              ),
            },
            {
              id: 'seo',
              label: 'SEO',
              content: (
                <Stack>
                  <TextInput readOnly label="SEO заголовок" value={item.seo?.title ?? ''} />
                  <Textarea readOnly label="SEO описание" rows={3} value={item.seo?.description ?? ''} />
                  <TextInput readOnly label="Изображение для соцсетей" value={item.seo?.image ?? ''} />
                  <Group gap="xs">
                    Теги{' '}
                    {item.tags.map((tag) => (
                      <Badge key={tag} tt="none">
                        {tag}
                      </Badge>
                    ))}
                  </Group>
                </Stack>
              ),
            },
          ]}
        />
      </Card>
    </div>
  )
}
