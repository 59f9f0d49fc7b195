/*
 * Shows a stored setting in a form that suits its type: a badge, a picture with its address, or
 * the plain text.
 */
import { Badge, Code, Group, Image, Text } from '@mantine/core'
import type { CmsSetting } from './queries.ts'

/** What is stored, as people read it. */
export function SettingValueView({ setting }: { setting: CmsSetting }) {
  const { setting_type, setting_value, setting_key } = setting
  if (setting_type === 'boolean') {
    // The same rule as in the editor: anything but 'true', null included, is off.
    const isOn = setting_value === 'true'
    return <Badge color={isOn ? 'success' : 'gray'}>{isOn ? 'Включено' : 'Выключено'}</Badge>
  }
  // Comes after the switch, for which an empty value means off and not unset.
  if (!setting_value) return <Text c="dimmed">Не установлено</Text>
  if (setting_type !== 'image') return <Code block>{setting_value}</Code>
  return (
    <Group gap="sm" wrap="nowrap">
      <Image
        src={setting_value}
        alt={setting_key}
        w={40}
        h={40}
        radius="sm"
        onError={({ currentTarget }) => {
          // A picture that fails to load is hidden, so no broken image stands beside the address,
          // which stays readable.
          currentTarget.hidden = true
        }}
      />
      <Text truncate>{setting_value}</Text>
    </Group>
  )
}
