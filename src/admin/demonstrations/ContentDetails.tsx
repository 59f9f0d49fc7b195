/*
 * Edits one content item in four tabs: its text, its versions, its publication plan and its search
 * data. The item belongs to the parent: each edit builds a whole new item and hands it to
 * onChange, and the screen changes when the parent passes it back. Version steps are worked out by
 * helpers from the samples module, which receive the current time from here. The one thing held
 * locally is the moment typed into the planner, until its button turns it into a schedule.
 */
import { Badge, Button, Group, Stack, Textarea, TextInput } from '@mantine/core'
import { useEffect, useRef, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { formatDateTime, formatDayOfYear } from '@/ui/text/format.ts'
import { type ContentSample, STATUSES, withNewVersion, withRestored } from './content-samples.ts'
import { showDone } from './Demonstration.tsx'

/**
 * Exported so that a status looks the same wherever it is drawn. It asks for the status field
 * alone, so a caller need not have the whole item.
 */
export const Status = ({ status }: Pick<ContentSample, 'status'>) => (
  <Badge color={STATUSES[status].color} tt="none">
    {STATUSES[status].label}
  </Badge>
)

interface ContentDetailsProps {
  /**
   * Both text fields show their values straight from here, so a parent that ignores onChange would
   * make typing appear to do nothing.
   */
  item: ContentSample
  /**
   * Gets the complete replacement, not a patch, and is called on each change in the title or
   * content field, so it should stay cheap.
   */
  onChange: (item: ContentSample) => void
  /**
   * Gets the item with its latest edits; making and placing the copy is the parent's work.
   */
  onCopy: (item: ContentSample) => void
}

/** One text with its versions, its plan and what search engines are told. */
export function ContentDetails({ item, onChange, onCopy }: ContentDetailsProps) {
  // The raw text of the datetime-local field, empty until a full date and time are picked. It
  // starts empty even for an item already scheduled, whose time is shown in the line above the
  // field. It belongs to the mounted component and not to the item, so a parent that swaps items
  // needs a new key to reset it.
  const [planned, setPlanned] = useState('')
  const place = useRef<HTMLDivElement>(null)
  // On a phone it opens below the list.
  useEffect(() => {
    // Runs once after mounting. With 'nearest' the page moves by the least distance needed, and
    // not at all when the card is already in full view, as it may be on a wide screen.
    place.current?.scrollIntoView({ block: 'nearest' })
  }, [])
  const keepVersion = () => {
    // Held in a variable because the message needs the new version's number, while the item prop
    // still carries the old one until the parent renders again.
    const next = withNewVersion(item, 'Новые изменения', backendNow())
    onChange(next)
    showDone('Версия создана', `Создана версия ${next.current}`)
  }
  // Takes a version number, not a place in the list. The button is offered for versions other than
  // the current one, which carries a badge instead.
  const restore = (version: number) => {
    onChange(withRestored(item, version, backendNow()))
    showDone('Версия восстановлена', `Восстановлена версия ${version}`)
  }
  // Relies on its button being disabled while the field is empty: Date.parse of an empty text
  // gives NaN, which is no time to store.
  const plan = () => {
    // Status and time are set together because the planner shows its line when both are there. The
    // field's text has no zone, so it is read as local time: 2030-05-01T10:00 means ten o'clock
    // where the browser is.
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
