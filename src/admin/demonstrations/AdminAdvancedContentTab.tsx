/*
 * Shows a mock content manager whose samples live only in this component's state. A search text, a
 * status and a category narrow the list; a click on a row opens that item's details beside it. The
 * details hand changes back through `change` and copies through `add`, which the button for new
 * content uses too. The switches for automation rules change nothing but their own set.
 */
import { Button, Select, SimpleGrid, Switch } from '@mantine/core'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDayOfYear } from '@/ui/text/format.ts'
import { ContentDetails, Status } from './ContentDetails.tsx'
import {
  AUTOMATION_RULES,
  CATEGORIES,
  type ContentSample,
  STATUSES,
  sampleContent,
} from './content-samples.ts'
import { Demonstration, showDone } from './Demonstration.tsx'

/**
 * Only the first letter is raised; an empty word stays empty.
 */
const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/** How content with stages, versions and a plan would be looked after. */
export default function AdminAdvancedContentTab() {
  // The samples are made once, on the first render, and dated from the backend's clock. Leaving
  // the tab so that it unmounts drops every edit.
  const [items, setItems] = useState(() => sampleContent(backendNow()))
  // A rule's own text is its identity here and its key in the list, so no two rules may read the
  // same. All start switched on.
  const [rules, setRules] = useState(() => new Set(AUTOMATION_RULES))
  // Only the id is kept, not the item, so the details show the current state of the item after
  // each change.
  const [openId, setOpenId] = useState<string>()
  const [sought, setSought] = useState('')
  const [status, setStatus] = useState('all')
  const [category, setCategory] = useState('all')
  // Looked up among all items rather than the listed ones: an open item stays open when a filter
  // hides it from the list. The details are keyed by this id, so opening another item starts them
  // afresh.
  const open = items.find(({ id }) => id === openId)
  // All three conditions have to hold; «all» switches its own condition off.
  const listed = items.filter(
    (item) =>
      isFound(sought, item.title, item.content) &&
      (status === 'all' || item.status === status) &&
      (category === 'all' || item.category === category),
  )
  // Swaps the item with the same id and keeps its place in the list. An unknown id changes
  // nothing.
  const change = (next: ContentSample) => setItems(items.map((item) => (item.id === next.id ? next : item)))
  const add = (content: Partial<ContentSample>) => {
    const now = backendNow()
    // The order of the spread matters. What stands before it is a default that `content` may
    // replace; what stands after it can't be overridden. So a copy keeps its title, text and tags,
    // but gets a new id, the status of a draft and version 1.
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
    // The new item opens at once, even if the filters leave it out of the list.
    setOpenId(made.id)
    showDone('Успешно', 'Контент создан')
  }
  const toggleRule = (rule: string) => {
    // A copy, because React would skip the render if it were given the same set again.
    const next = new Set(rules)
    // `delete` tells whether the rule was there: if it was, it is now off; if not, it gets added.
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
        {open && <ContentDetails key={open.id} item={open} onChange={change} onCopy={add} />}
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
