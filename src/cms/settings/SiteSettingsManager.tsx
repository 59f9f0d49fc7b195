/*
 * Shows the CMS page for site settings: a form for a new setting, a tab for the platform's own
 * settings and one tab per category. Rows come from useSiteSettings as one list and are divided
 * among the tabs here. One editing state serves both the new form and the forms in the lists, so
 * both end through the same close function. The open tab is also state of this component, because
 * it decides which category a new setting starts with.
 */
import { Badge, Button, Code, Group, Stack, Text } from '@mantine/core'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useDeleteSetting } from './actions.ts'
import { isOfPlatform, PlatformSettings } from './PlatformSettings.tsx'
import { useSiteSettings } from './queries.ts'
import { SettingForm } from './SettingForm.tsx'
import { SettingValueView } from './SettingValueView.tsx'
import { SETTING_CATEGORIES, type SettingCategory } from './settings.ts'

/**
 * Shown above a filled category and as the text of an empty one, so both say the same.
 */
const NOTED_ONLY =
  'Такие записи сайт хранит, но на страницах не показывает. Его название и контакты — в разделе «Платформа».'

/** The platform's own settings, and what else is noted down, by category. */
export default function SiteSettingsManager() {
  // Holds the rows of all categories at once, so changing tabs needs no further request.
  const query = useSiteSettings()
  const editing = useRecordEditing<{ category: SettingCategory }>()
  const [remove] = useDeleteSetting()
  const [tab, setTab] = useState<string>()
  // Falls back to general when the tab is no category: at first tab is undefined, later it may be
  // 'platform'. With 'social' open, a new setting starts as social.
  const { value: category = 'general' } = SETTING_CATEGORIES.find(({ value }) => value === tab) ?? {}
  /** What was saved is seen, whichever tab was open before. */
  const close = (saved = tab) => {
    // Called without a value, the default keeps the current tab. A value must be a tab id, which
    // for categories is the category's own value.
    setTab(saved)
    editing.close()
  }
  // The category is taken at the click, from the tab then open. Without a variant the button keeps
  // its usual look, as in an empty category.
  const addButton = (variant?: 'default') => (
    <Button variant={variant} leftSection={<Plus size={18} />} onClick={() => editing.add({ category })}>
      Добавить настройку
    </Button>
  )
  // The new form stands outside QueryState, so it doesn't depend on the list having loaded. An
  // empty list doesn't count as empty here, since the platform tab and the add buttons must still
  // appear.
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Настройки сайта"
        caption="Управление общими настройками и конфигурацией"
      >
        {addButton('default')}
      </SectionHeading>
      {editing.isNew && (
        <Card title="Новая настройка">
          <SettingForm category={editing.defaults?.category} onClose={close} />
        </Card>
      )}
      <QueryState
        query={query}
        failed="Не удалось загрузить настройки"
        waiting={<WaitingRows count={4} />}
        isEmpty={() => false}
      >
        {(settings) => (
          <PanelTabs
            label="Категории настроек"
            value={tab}
            onChange={setTab}
            tabs={[
              {
                id: 'platform',
                label: 'Платформа',
                content: <PlatformSettings settings={settings} />,
              },
              ...SETTING_CATEGORIES.map(({ value, label, icon }) => {
                // Rows that isOfPlatform claims are left out of their category. A category holding
                // nothing else therefore shows its empty state, though the table has rows for it.
                const records = settings.filter(
                  (setting) => setting.category === value && !isOfPlatform(setting),
                )
                // The id must stay the category value: both the lookup of the current category and
                // the switch in close compare against it.
                return {
                  id: value,
                  label,
                  content: records.length ? (
                    <>
                      <Text c="dimmed">{NOTED_ONLY}</Text>
                      <RecordList
                        records={records}
                        editing={editing}
                        nameOf={({ setting_key }) => setting_key}
                        titleOf={({ setting_key, is_public }) => (
                          <Group gap="sm">
                            <Code>{setting_key}</Code>
                            <Badge color={is_public ? 'success' : 'gray'}>
                              {is_public ? 'Публичная' : 'Приватная'}
                            </Badge>
                          </Group>
                        )}
                        captionOf={({ description }) => description}
                        form={(setting) => <SettingForm setting={setting} onClose={close} />}
                        onRemove={remove}
                        removeQuestion="Удалить настройку?"
                      >
                        {(setting) => <SettingValueView setting={setting} />}
                      </RecordList>
                    </>
                  ) : (
                    <EmptyState icon={icon} title={`Нет настроек в «${label}»`} text={NOTED_ONLY}>
                      {addButton()}
                    </EmptyState>
                  ),
                }
              }),
            ]}
          />
        )}
      </QueryState>
    </Stack>
  )
}
